// Creates atoms that are stored in local storage. Setting an atom to jotai's `RESET` removes the entry.
import { atom, type WritableAtom } from 'jotai'
import { atomWithStorage, type RESET } from 'jotai/utils'
import { reportFailedWrite, watchLocalStorageInOtherTabs } from './local-storage'
import type { StoredValueParser } from './stored-value-parsers'

interface StoredAtomOptions<Value> {
  /** Converts a value to the text of its entry and back. */
  format?: StoredFormat<Value>
  /**
   * Whether a change applies to all pages of the origin at once. Otherwise each page has its own value, and starts with
   * the one that was stored last.
   */
  isShared?: boolean
}

interface StoredFormat<Value> {
  parse: (text: string) => unknown
  stringify: (value: Value) => string
}

type Update<Value> = Value | typeof RESET | ((previous: Value) => Value | typeof RESET)

/** `parse` validates the stored value and may add missing fields. The completed value is then stored again. */
export function createStoredAtom<Value>(
  key: string,
  initialValue: Value,
  parse: StoredValueParser<Value>,
  { format = JSON, isShared = true }: StoredAtomOptions<Value> = {},
): WritableAtom<Value, [Update<Value>], void> {
  const entry = createEntry(key, initialValue, parse, format)
  entry.read()
  const read = isShared ? entry.read : entry.getLastValue
  const storedAtom = atomWithStorage(
    key,
    initialValue,
    {
      getItem: read,
      setItem: (_key, value) => entry.write(value),
      removeItem: entry.remove,
      ...(isShared && {
        // If the user clears the data of this site, open pages keep their values. A call would end without its settings.
        subscribe: (_key, onChange) =>
          watchLocalStorageInOtherTabs(key, ({ isStorageCleared }) => isStorageCleared || onChange(read())),
      }),
    },
    { getOnInit: true },
  )
  return atom(
    get => get(storedAtom),
    // Changes are based on the current entry, because another page may have just changed it.
    (_get, set, update) => set(storedAtom, update instanceof Function ? update(read()) : update),
  )
}

function createEntry<Value>(
  key: string,
  initialValue: Value,
  parse: StoredValueParser<Value>,
  format: StoredFormat<Value>,
) {
  // Equal text returns the same object, so that comparisons by identity don't find a change.
  let cached: { text: string | null; value: Value } = { text: null, value: initialValue }
  const store = (text: string, value: Value) => {
    try {
      localStorage.setItem(key, text)
      cached = { text, value }
    } catch (error) {
      reportFailedWrite(key, error)
      cached = { ...cached, value }
    }
  }
  return {
    /** Returns the value that this page has read or written last. */
    getLastValue: () => cached.value,
    read: (): Value => {
      try {
        const text = localStorage.getItem(key)
        if (text === cached.text) return cached.value
        cached = { text, value: initialValue }
        const stored = text ? parse(format.parse(text)) : undefined
        if (stored === undefined) return initialValue
        cached.value = stored
        const completeText = format.stringify(cached.value)
        if (completeText !== text) store(completeText, cached.value)
      } catch (error) {
        console.warn(`Cannot read "${key}" from local storage:`, error)
      }
      return cached.value
    },
    write: (value: Value) => store(format.stringify(value), value),
    remove: () => {
      cached = { text: null, value: initialValue }
      try {
        localStorage.removeItem(key)
      } catch (error) {
        console.warn(`Cannot remove "${key}" from local storage:`, error)
      }
    },
  }
}
