// Validates stored values, which other versions of the app or users may have changed. An invalid value counts as
// missing. Invalid entries of lists and maps are removed individually, while messages with such entries are rejected.
import { isBoolean, isNumber, isOneOf, isString, type TypeGuard } from '../../../bridge/checks'

/** Returns the valid part of a stored value, or undefined if it is invalid. */
export type StoredValueParser<Value> = (stored: unknown) => Value | undefined

/** The fields to validate. Others are kept, because a newer version of the app may use them. */
type Fields<Value> = { [Name in keyof Value]?: StoredValueParser<Value[Name]> }

export const parseStoredBoolean = asValid(isBoolean)
export const parseStoredNumber = asValid(isNumber)
export const parseStoredString = asValid(isString)

export function parseStoredOneOf<Value extends string>(...values: Value[]): StoredValueParser<Value> {
  return asValid(isOneOf(...values))
}

function asValid<Value>(check: TypeGuard<Value>): StoredValueParser<Value> {
  return stored => (check(stored) ? stored : undefined)
}

/** Rejects objects with a missing or invalid `needed` field. Removes invalid `optional` fields. */
export function parseStoredObject<Value extends object>(
  needed: Fields<Value>,
  optional: Fields<Value> = {},
): StoredValueParser<Value> {
  const shapes = Object.entries<StoredValueParser<unknown> | undefined>({ ...needed, ...optional })
  return stored => {
    if (!isObject(stored)) return undefined
    const taken = { ...stored }
    for (const [name, shape] of shapes) {
      const field = shape?.(Reflect.get(stored, name))
      if (field !== undefined) Reflect.set(taken, name, field)
      else if (name in needed) return undefined
      else Reflect.deleteProperty(taken, name)
    }
    const isComplete = (_taken: object): _taken is Value => true
    return isComplete(taken) ? taken : undefined
  }
}

export function parseStoredListOf<Entry>(shape: StoredValueParser<Entry>): StoredValueParser<Entry[]> {
  return stored => (Array.isArray(stored) ? stored.map(shape).filter(fits) : undefined)
}

/** Validates an object whose fields all have the same type. */
export function parseStoredRecordOf<Entry>(
  shape: StoredValueParser<Entry>,
): StoredValueParser<Record<string, Entry>> {
  return stored =>
    isObject(stored) ? Object.fromEntries(takeEntries(Object.entries(stored), shape)) : undefined
}

/** Validates a map with numeric keys, such as PBX ids. */
export function parseStoredMapOf<Entry>(
  shape: StoredValueParser<Entry>,
): StoredValueParser<ReadonlyMap<number, Entry>> {
  return stored =>
    stored instanceof Map
      ? new Map(takeEntries([...stored], shape).filter(([key]) => typeof key === 'number'))
      : undefined
}

function takeEntries<Key, Entry>(entries: [Key, unknown][], shape: StoredValueParser<Entry>): [Key, Entry][] {
  return entries.flatMap(([key, value]) => {
    const entry = shape(value)
    return entry === undefined ? [] : [[key, entry]]
  })
}

function fits<Entry>(entry: Entry | undefined): entry is Entry {
  return entry !== undefined
}

function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
