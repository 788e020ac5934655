// Creates atoms that are stored in local storage and shared by all pages of the origin. Setting an atom to jotai's
// `RESET` removes the entry.
import { atom, type WritableAtom } from 'jotai'
import { atomWithStorage, type RESET } from 'jotai/utils'
import { watchLocalStorage } from './local-storage'
import type { StoredValueParser } from './stored-value-parsers'

/** Converts a value to the text of its entry and back. */
interface StoredForm<Value> {
  parse: (text: string) => unknown
  stringify: (value: Value) => string
}

type Update<Value> = Value | typeof RESET | ((previous: Value) => Value | typeof RESET)

/** `shape` validates the stored value and may add missing fields. The completed value is then stored again. */
export function createStoredAtom<Value>(
  key: string,
  initialValue: Value,
  shape: StoredValueParser<Value>,
  form: StoredForm<Value> = JSON,
): WritableAtom<Value, [Update<Value>], void> {
  const entry = openEntry(key, initialValue, shape, form)
  const kept = atomWithStorage(
    key,
    initialValue,
    {
      getItem: entry.read,
      setItem: (_key, value) => entry.write(value),
      removeItem: entry.remove,
      subscribe: (_key, onChange) => watchLocalStorage(key, () => onChange(entry.read())),
    },
    { getOnInit: true },
  )
  return atom(
    get => get(kept),
    // Changes are based on the current entry, because another page may have just changed it.
    (_get, set, update) => set(kept, update instanceof Function ? update(entry.read()) : update),
  )
}

function openEntry<Value>(
  key: string,
  initialValue: Value,
  shape: StoredValueParser<Value>,
  form: StoredForm<Value>,
) {
  // Equal text returns the same object, so that comparisons by identity don't find a change.
  let known: { text: string | null; value: Value } = { text: null, value: initialValue }
  const keep = (text: string, value: Value) => {
    try {
      localStorage.setItem(key, text)
      known = { text, value }
    } catch (error) {
      console.warn(`Cannot write "${key}" to local storage:`, error)
      known = { ...known, value }
    }
  }
  return {
    read: (): Value => {
      try {
        const text = localStorage.getItem(key)
        if (text === known.text) return known.value
        known = { text, value: initialValue }
        const stored = text ? shape(form.parse(text)) : undefined
        if (stored === undefined) return initialValue
        known.value = stored
        const complete = form.stringify(known.value)
        if (complete !== text) keep(complete, known.value)
      } catch (error) {
        console.warn(`Cannot read "${key}" from local storage:`, error)
      }
      return known.value
    },
    write: (value: Value) => keep(form.stringify(value), value),
    remove: () => {
      known = { text: null, value: initialValue }
      try {
        localStorage.removeItem(key)
      } catch (error) {
        console.warn(`Cannot remove "${key}" from local storage:`, error)
      }
    },
  }
}
