import { atom, getDefaultStore } from 'jotai'
import { useCallback, useEffect, useState } from 'react'
import { isStorageBlocked } from './blocked-storage'
import { createStoredObjectParser, type StoredValueParser } from './stored-value-parsers'

/** Whether changes are lost when the page is reloaded, because local storage is blocked or full. */
export const isLosingChangesAtom = atom(isStorageBlocked)

export function reportFailedWrite(key: string, error: unknown): void {
  console.warn(`Cannot write "${key}" to local storage:`, error)
  getDefaultStore().set(isLosingChangesAtom, true)
}

/** Returns the parsed JSON of an entry, or `initialValue` if it is missing or invalid. */
export function readLocalStorageValue<Value>(
  key: string,
  initialValue: Value,
  parse: StoredValueParser<Value>,
): Value {
  try {
    const text = localStorage.getItem(key)
    return (text ? parse(JSON.parse(text)) : undefined) ?? initialValue
  } catch (error) {
    console.warn(`Cannot read "${key}" from local storage:`, error)
    return initialValue
  }
}

/** Stores a value as JSON. Returns false if that failed, for example because local storage is full. */
export function writeLocalStorageValue(key: string, value: unknown): boolean {
  try {
    localStorage.setItem(key, JSON.stringify(value))
    return true
  } catch (error) {
    reportFailedWrite(key, error)
    return false
  }
}

/**
 * Returns a field of a stored object. If the object exists without the field, returns undefined, not `initialValue`.
 */
export function readLocalStorageField<Value>(
  key: string,
  field: string,
  initialValue: Value,
  parse: StoredValueParser<Value>,
): Value | undefined {
  const stored = readLocalStorageValue<object | null>(key, null, createStoredObjectParser({}))
  if (stored === null) return initialValue
  return field in stored ? (parse(Reflect.get(stored, field)) ?? initialValue) : undefined
}

/** Changes a field of a stored object and keeps the others. */
export function writeLocalStorageField(key: string, field: string, value: unknown): void {
  writeLocalStorageValue(key, {
    ...readLocalStorageValue(key, {}, createStoredObjectParser({})),
    [field]: value,
  })
}

/**
 * Calls `onChange` when another page of this origin changes or removes the entry, or when the user clears the data of
 * this site. Returns a function that unsubscribes.
 */
export function watchLocalStorageInOtherTabs(
  key: string,
  onChange: (change: { isStorageCleared: boolean }) => void,
): () => void {
  const listener = (event: StorageEvent) => {
    const concernsEntry = event.key === key || event.key === null
    if (concernsEntry && event.storageArea !== sessionStorage)
      onChange({ isStorageCleared: event.key === null })
  }
  window.addEventListener('storage', listener)
  return () => window.removeEventListener('storage', listener)
}

/** Returns component state that is stored in local storage. For state that components share, use `createStoredAtom`. */
export function useLocalStorageState<Value>(
  key: string,
  initialValue: Value,
  parse: StoredValueParser<Value>,
): [Value, (value: Value) => void] {
  const [value, setValue] = useState(() => readLocalStorageValue(key, initialValue, parse))
  // If another page removes the entry, the component keeps its current value.
  useEffect(
    () =>
      watchLocalStorageInOtherTabs(key, () =>
        setValue(current => readLocalStorageValue(key, current, parse)),
      ),
    [key, parse],
  )
  const storeValue = useCallback(
    (newValue: Value) => {
      setValue(() => newValue)
      writeLocalStorageValue(key, newValue)
    },
    [key],
  )
  return [value, storeValue]
}
