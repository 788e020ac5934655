// Validates stored values, which other versions of the app or users may have changed. An invalid value counts as
// missing. Invalid entries of lists and maps are removed individually, while messages with such entries are rejected.
import { type Check, isBoolean, isNumber, isOneOf, isString } from '../../../bridge/checks'

/** Returns the valid part of a stored value, or undefined if it is invalid. */
export type Shape<Value> = (stored: unknown) => Value | undefined

/** The fields to validate. Others are kept, because a newer version of the app may use them. */
type Fields<Value> = { [Name in keyof Value]?: Shape<Value[Name]> }

export const asBoolean = asValid(isBoolean)
export const asNumber = asValid(isNumber)
export const asString = asValid(isString)

export function asOneOf<Value extends string>(...values: Value[]): Shape<Value> {
  return asValid(isOneOf(...values))
}

function asValid<Value>(check: Check<Value>): Shape<Value> {
  return stored => (check(stored) ? stored : undefined)
}

/** Rejects objects with a missing or invalid `needed` field. Removes invalid `optional` fields. */
export function asObject<Value extends object>(
  needed: Fields<Value>,
  optional: Fields<Value> = {},
): Shape<Value> {
  const shapes = Object.entries<Shape<unknown> | undefined>({ ...needed, ...optional })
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

export function asListOf<Entry>(shape: Shape<Entry>): Shape<Entry[]> {
  return stored => (Array.isArray(stored) ? stored.map(shape).filter(fits) : undefined)
}

/** Validates an object whose fields all have the same type. */
export function asRecordOf<Entry>(shape: Shape<Entry>): Shape<Record<string, Entry>> {
  return stored =>
    isObject(stored) ? Object.fromEntries(takeEntries(Object.entries(stored), shape)) : undefined
}

/** Validates a map with numeric keys, such as PBX ids. */
export function asMapOf<Entry>(shape: Shape<Entry>): Shape<ReadonlyMap<number, Entry>> {
  return stored =>
    stored instanceof Map
      ? new Map(takeEntries([...stored], shape).filter(([key]) => typeof key === 'number'))
      : undefined
}

function takeEntries<Key, Entry>(entries: [Key, unknown][], shape: Shape<Entry>): [Key, Entry][] {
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
