// Validates stored values, which other versions of the app or users may have changed. An invalid value counts as
// missing. Only the invalid entries of a list or map are removed, and its other entries stay.
import {
  createOneOfTypeGuard,
  isBoolean,
  isFiniteNumber,
  isString,
  type TypeGuard,
} from '../../../bridge/checks'

/** Returns the valid part of a stored value, or undefined if it is invalid. */
export type StoredValueParser<Value> = (stored: unknown) => Value | undefined

/** The fields to validate. Others are kept, because a newer version of the app may use them. */
type Fields<Value> = { [Name in keyof Value]?: StoredValueParser<Value[Name]> }

/** Returns a stored boolean, or undefined for any other value. Doesn't convert the text "true". */
export const parseStoredBoolean = createParser(isBoolean)
/** Returns a stored number, or undefined for any other value. Doesn't convert the text "5". */
export const parseStoredNumber = createParser(isFiniteNumber)
export const parseStoredString = createParser(isString)

export function createStoredEnumParser<Value extends string>(...values: Value[]): StoredValueParser<Value> {
  return createParser(createOneOfTypeGuard(...values))
}

function createParser<Value>(check: TypeGuard<Value>): StoredValueParser<Value> {
  return stored => (check(stored) ? stored : undefined)
}

/** Rejects objects with a missing or invalid `required` field. Removes invalid `optional` fields. */
export function createStoredObjectParser<Value extends object>(
  required: Fields<Value>,
  optional: Fields<Value> = {},
): StoredValueParser<Value> {
  const parsers = Object.entries<StoredValueParser<unknown> | undefined>({ ...required, ...optional })
  return stored => {
    if (!isObject(stored)) return undefined
    const result = { ...stored }
    for (const [name, parse] of parsers) {
      const field = parse?.(Reflect.get(stored, name))
      if (field !== undefined) Reflect.set(result, name, field)
      else if (name in required) return undefined
      else Reflect.deleteProperty(result, name)
    }
    const isComplete = (_value: object): _value is Value => true
    return isComplete(result) ? result : undefined
  }
}

export function createStoredListParser<Entry>(parse: StoredValueParser<Entry>): StoredValueParser<Entry[]> {
  return stored => (Array.isArray(stored) ? stored.map(parse).filter(isDefined) : undefined)
}

/** Removes the invalid fields of an object whose fields all have the same type. */
export function createStoredRecordParser<Entry>(
  parse: StoredValueParser<Entry>,
): StoredValueParser<Record<string, Entry>> {
  return stored =>
    isObject(stored) ? Object.fromEntries(parseEntries(Object.entries(stored), parse)) : undefined
}

/** Validates a map with numeric keys, such as PBX ids. */
export function createStoredMapParser<Entry>(
  parse: StoredValueParser<Entry>,
): StoredValueParser<ReadonlyMap<number, Entry>> {
  return stored =>
    stored instanceof Map
      ? new Map(parseEntries([...stored], parse).filter(([key]) => typeof key === 'number'))
      : undefined
}

function parseEntries<Key, Entry>(
  entries: [Key, unknown][],
  parse: StoredValueParser<Entry>,
): [Key, Entry][] {
  return entries.flatMap(([key, value]) => {
    const entry = parse(value)
    return entry === undefined ? [] : [[key, entry]]
  })
}

function isDefined<Entry>(entry: Entry | undefined): entry is Entry {
  return entry !== undefined
}

function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
