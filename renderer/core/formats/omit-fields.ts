export function omitFields<Fields extends object>(fields: Fields, names: readonly string[]): Partial<Fields> {
  const kept: Partial<Fields> = { ...fields }
  for (const name of names) Reflect.deleteProperty(kept, name)
  return kept
}
