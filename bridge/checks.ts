// Type guards for the values of messages.

export type TypeGuard<Value> = (value: unknown) => value is Value

export function isString(value: unknown): value is string {
  return typeof value === 'string'
}

export function isNonEmptyString(value: unknown): value is string {
  return isString(value) && value !== ''
}

export function isBoolean(value: unknown): value is boolean {
  return typeof value === 'boolean'
}

export function isFiniteNumber(value: unknown): value is number {
  return Number.isFinite(value)
}

export function isAnything(_value: unknown): _value is unknown {
  return true
}

export function createOptionalTypeGuard<Value>(check: TypeGuard<Value>) {
  return (value: unknown): value is Value | undefined => value === undefined || check(value)
}

export function createNullableTypeGuard<Value>(check: TypeGuard<Value>) {
  return (value: unknown): value is Value | null => value === null || check(value)
}

export function createOneOfTypeGuard<Option extends string>(...options: Option[]) {
  return (value: unknown): value is Option => options.some(option => option === value)
}

/** Returns a type guard for lists in which each item passes `check`. */
export function createListTypeGuard<Item>(check: TypeGuard<Item>) {
  return (value: unknown): value is Item[] => Array.isArray(value) && value.every(check)
}

/** Returns a type guard for objects that checks only the given fields. */
export function createObjectTypeGuard<Value extends object>(
  fields: { [Name in keyof Value]?: TypeGuard<unknown> },
) {
  return (value: unknown): value is Value =>
    typeof value === 'object' &&
    value !== null &&
    !Array.isArray(value) &&
    Object.entries<TypeGuard<unknown> | undefined>(fields).every(([name, check]) =>
      check?.(Reflect.get(value, name)),
    )
}
