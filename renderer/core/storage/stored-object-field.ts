import { useState } from 'react'
import { readLocalStorageField, writeLocalStorageField } from './local-storage'
import type { StoredValueParser } from './stored-value-parsers'

interface StoredField<Value> {
  storageKey: string
  keyInObject: string
  initialValue: Value
  parse: StoredValueParser<Value>
}

/** Returns component state that is stored in a field of an object in local storage. Other fields stay unchanged. */
export function useStoredObjectField<Value>({
  storageKey,
  keyInObject,
  initialValue,
  parse,
}: StoredField<Value>): [Value, (value: Value) => void] {
  const [value, setValue] = useState(
    () => readLocalStorageField(storageKey, keyInObject, initialValue, parse) ?? initialValue,
  )
  const storeValue = (newValue: Value) => {
    setValue(() => newValue)
    writeLocalStorageField(storageKey, keyInObject, newValue)
  }
  return [value, storeValue]
}
