export interface QueryStringOptions {
  /** `id=1&id=2` instead of `id=1,2`. */
  repeatsKeys?: boolean
}

/**
 * Returns a query string without the leading question mark. Omits null, undefined and empty arrays, joins the items of
 * an array with commas, and formats dates in ISO 8601 (UTC).
 */
export function buildQueryString(values: object, { repeatsKeys = false }: QueryStringOptions = {}): string {
  return Object.entries(values)
    .filter(([, value]) => value != null && !(Array.isArray(value) && value.length === 0))
    .flatMap(([key, value]) =>
      (repeatsKeys && Array.isArray(value) ? value : [value]).map(item => [key, item]),
    )
    .map(([key, value]) => `${encodeURIComponent(key)}=${toText(value)}`)
    .join('&')
}

function toText(value: unknown): string {
  if (Array.isArray(value)) return value.map(toText).join(',')
  return encodeURIComponent(value instanceof Date ? value.toISOString() : String(value))
}
