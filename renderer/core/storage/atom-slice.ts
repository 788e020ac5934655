import { type Atom, useStore } from 'jotai'
import { useCallback, useSyncExternalStore } from 'react'

/**
 * What `select` takes out of an atom. The component is drawn again only when that very part changes, so
 * `select` takes what is there and builds nothing new.
 */
export function useAtomSlice<Value, Slice>(source: Atom<Value>, select: (value: Value) => Slice): Slice {
  const store = useStore()
  const subscribe = useCallback((onChange: () => void) => store.sub(source, onChange), [store, source])
  return useSyncExternalStore(subscribe, () => select(store.get(source)))
}
