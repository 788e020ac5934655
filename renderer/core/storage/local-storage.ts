import { useCallback, useEffect, useState } from 'react'

/** The JSON value of an entry; `initialValue` when there is none or it cannot be read. */
export function readLocalStorageValue<Value>(key: string, initialValue: Value): Value {
  try {
    const text = localStorage.getItem(key)
    return text ? JSON.parse(text) : initialValue
  } catch (error) {
    console.warn(`Cannot read "${key}" from local storage:`, error)
    return initialValue
  }
}

export function writeLocalStorageValue(key: string, value: unknown): void {
  try {
    localStorage.setItem(key, JSON.stringify(value))
  } catch (error) {
    console.warn(`Cannot write "${key}" to local storage:`, error)
  }
}

/** One field of the object under `key`. An object without the field gives nothing, not `initialValue`. */
export function readLocalStorageField<Value>(
  key: string,
  field: string,
  initialValue: Value,
): Value | undefined {
  try {
    const text = localStorage.getItem(key)
    return text ? JSON.parse(text)[field] : initialValue
  } catch (error) {
    console.error(`Cannot read "${field}" of "${key}" from local storage:`, error)
    return initialValue
  }
}

/** Sets one field and keeps the others. */
export function writeLocalStorageField(key: string, field: string, value: unknown): void {
  try {
    const stored = JSON.parse(localStorage.getItem(key) || '{}')
    localStorage.setItem(key, JSON.stringify({ ...stored, [field]: value }))
  } catch (error) {
    console.error(`Cannot write "${field}" of "${key}" to local storage:`, error)
  }
}

/** Calls back whenever another page of this origin has changed or removed the entry. */
export function followLocalStorage(key: string, onChange: () => void): () => void {
  const listener = (event: StorageEvent) => {
    const concernsEntry = event.key === key || event.key === null
    if (concernsEntry && event.storageArea !== sessionStorage) onChange()
  }
  window.addEventListener('storage', listener)
  return () => window.removeEventListener('storage', listener)
}

/** State of one component that is kept in local storage. What several components share is a `storedAtom`. */
export function useLocalStorageState<Value>(
  key: string,
  initialValue: Value,
): [Value, (value: Value) => void] {
  const [value, setValue] = useState(() => readLocalStorageValue(key, initialValue))
  // A removed entry changes nothing: the value stays as the user last saw it.
  useEffect(
    () => followLocalStorage(key, () => setValue(current => readLocalStorageValue(key, current))),
    [key],
  )
  const keepValue = useCallback(
    (next: Value) => {
      setValue(() => next)
      writeLocalStorageValue(key, next)
    },
    [key],
  )
  return [value, keepValue]
}
