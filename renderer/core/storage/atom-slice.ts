import { type Atom, useStore } from 'jotai'
import { useCallback, useSyncExternalStore } from 'react'

/**
 * Returns the part of an atom that `select` returns. The component renders again only when that part changes. `select`
 * must not create new objects, because parts are compared by identity.
 */
export function useAtomSlice<Value, Slice>(source: Atom<Value>, select: (value: Value) => Slice): Slice {
  const store = useStore()
  const subscribe = useCallback((onChange: () => void) => store.sub(source, onChange), [store, source])
  return useSyncExternalStore(subscribe, () => select(store.get(source)))
}
