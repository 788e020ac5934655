/** Compares two values recursively. Members of sets are compared by identity. */
export function deepEqual(one: unknown, other: unknown): boolean {
  if (one === other) return true
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return false
  if (kindOf(one) !== kindOf(other)) return false
  if (one instanceof Date && other instanceof Date) return one.getTime() === other.getTime()
  if (one instanceof Set && other instanceof Set) {
    return one.size === other.size && [...one].every(member => other.has(member))
  }
  if (one instanceof Map && other instanceof Map) {
    return (
      one.size === other.size &&
      [...one].every(([key, value]) => other.has(key) && deepEqual(value, other.get(key)))
    )
  }
  const entries = Object.entries(one)
  return (
    entries.length === Object.keys(other).length &&
    entries.every(([key, value]) => Object.hasOwn(other, key) && deepEqual(value, Reflect.get(other, key)))
  )
}

const kindOf = (value: object) => Object.prototype.toString.call(value)

/** Returns the fields of `now` that differ from `before` or are missing there. */
export function getChangedFields<Fields extends object>(
  before: Partial<Fields>,
  now: Partial<Fields>,
): Partial<Fields> {
  const changes: Partial<Fields> = {}
  for (const field in now)
    if (!(field in before) || !deepEqual(before[field], now[field])) changes[field] = now[field]
  return changes
}
