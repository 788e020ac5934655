// What a value has to look like that was not made here. Other versions write to local storage too, and so do
// people: what doesn't fit counts as not stored, and a wrong entry of a list or map drops out alone.

/** What can be used of a stored value; undefined where none of it fits. */
export type Shape<Value> = (stored: unknown) => Value | undefined

/** The fields that somebody relies on. Others stay as they are: a later version may know them. */
type Fields<Value> = { [Name in keyof Value]?: Shape<Value[Name]> }

export const asFlag: Shape<boolean> = stored => (typeof stored === 'boolean' ? stored : undefined)
export const asNumber: Shape<number> = stored => (typeof stored === 'number' ? stored : undefined)
export const asText: Shape<string> = stored => (typeof stored === 'string' ? stored : undefined)

export function asOneOf<Choice extends string>(...choices: Choice[]): Shape<Choice> {
  return stored => choices.find(choice => choice === stored)
}

/** Without one of the needed fields nothing fits; an optional one that doesn't fit is left out. */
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

/** An object whose fields are all of one kind. */
export function asRecordOf<Entry>(shape: Shape<Entry>): Shape<Record<string, Entry>> {
  return stored =>
    isObject(stored) ? Object.fromEntries(takeEntries(Object.entries(stored), shape)) : undefined
}

/** By number, as in the entries that keep something for each PBX. */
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
