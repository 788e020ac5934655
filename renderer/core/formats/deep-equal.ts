/** Compares two values recursively. Members of sets are compared by identity. */
export function deepEqual(left: unknown, right: unknown): boolean {
  if (left === right) return true
  if (typeof left !== 'object' || typeof right !== 'object' || !left || !right) return false
  // Keeps `[]` apart from `{}`, which have the same entries: none.
  if (getTypeTag(left) !== getTypeTag(right)) return false
  // Dates have no entries of their own, so without this any two would be equal below.
  if (left instanceof Date && right instanceof Date) return left.getTime() === right.getTime()
  if (left instanceof Set && right instanceof Set) {
    return left.size === right.size && [...left].every(member => right.has(member))
  }
  // `has` is needed because `get` returns undefined both for a missing key and for a stored
  // undefined.
  if (left instanceof Map && right instanceof Map) {
    return (
      left.size === right.size &&
      [...left].every(([key, value]) => right.has(key) && deepEqual(value, right.get(key)))
    )
  }
  // With equal counts, finding each left key on the right rules out extra keys there. `{ a:
  // undefined }` and `{ b: undefined }` differ for that reason.
  const entries = Object.entries(left)
  return (
    entries.length === Object.keys(right).length &&
    entries.every(([key, value]) => Object.hasOwn(right, key) && deepEqual(value, Reflect.get(right, key)))
  )
}

const getTypeTag = (value: object) => Object.prototype.toString.call(value)

/** Returns the fields of `current` that differ from `previous` or are missing there. */
export function getChangedFields<Fields extends object>(
  previous: Partial<Fields>,
  current: Partial<Fields>,
): Partial<Fields> {
  const changes: Partial<Fields> = {}
  // Loops over `current` only, so a field that exists only in `previous` is not reported.
  for (const field in current)
    if (!(field in previous) || !deepEqual(previous[field], current[field])) changes[field] = current[field]
  return changes
}
