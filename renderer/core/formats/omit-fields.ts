/**
 * Deletes from a shallow copy, so `fields` stays unchanged; names it lacks have no effect.
 */
export function omitFields<Fields extends object>(fields: Fields, names: readonly string[]): Partial<Fields> {
  const remaining: Partial<Fields> = { ...fields }
  for (const name of names) Reflect.deleteProperty(remaining, name)
  return remaining
}
