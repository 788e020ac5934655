import { useCallback, useEffect, useState } from 'react'
import { asObject, type Shape } from './stored-shapes'

/** The JSON value of an entry; `initialValue` when there is none, or none that can be read and fits. */
export function readLocalStorageValue<Value>(key: string, initialValue: Value, shape: Shape<Value>): Value {
  try {
    const text = localStorage.getItem(key)
    return (text ? shape(JSON.parse(text)) : undefined) ?? initialValue
  } catch (error) {
    console.warn(`Cannot read "${key}" from local storage:`, error)
    return initialValue
  }
}

/** Tells whether the value is stored now: storage may be full. */
export function writeLocalStorageValue(key: string, value: unknown): boolean {
  try {
    localStorage.setItem(key, JSON.stringify(value))
    return true
  } catch (error) {
    console.warn(`Cannot write "${key}" to local storage:`, error)
    return false
  }
}

/** One field of the object under `key`. An object without the field gives nothing, not `initialValue`. */
export function readLocalStorageField<Value>(
  key: string,
  field: string,
  initialValue: Value,
  shape: Shape<Value>,
): Value | undefined {
  const stored = readLocalStorageValue<object | null>(key, null, asObject({}))
  if (stored === null) return initialValue
  return field in stored ? (shape(Reflect.get(stored, field)) ?? initialValue) : undefined
}

/** Sets one field and keeps the others. */
export function writeLocalStorageField(key: string, field: string, value: unknown): void {
  writeLocalStorageValue(key, { ...readLocalStorageValue(key, {}, asObject({})), [field]: value })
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
  shape: Shape<Value>,
): [Value, (value: Value) => void] {
  const [value, setValue] = useState(() => readLocalStorageValue(key, initialValue, shape))
  // A removed entry changes nothing: the value stays as the user last saw it.
  useEffect(
    () => followLocalStorage(key, () => setValue(current => readLocalStorageValue(key, current, shape))),
    [key, shape],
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
