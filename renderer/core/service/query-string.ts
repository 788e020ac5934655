/**
 * The query of an address, without its question mark. What is null, missing or an empty list is left out;
 * the items of a list are joined by commas, a date becomes its ISO text in UTC.
 */
export function buildQueryString(values: object): string {
  return Object.entries(values)
    .filter(([, value]) => value != null && !(Array.isArray(value) && value.length === 0))
    .map(([key, value]) => `${encodeURIComponent(key)}=${toText(value)}`)
    .join('&')
}

function toText(value: unknown): string {
  if (Array.isArray(value)) return value.map(toText).join(',')
  return encodeURIComponent(value instanceof Date ? value.toISOString() : String(value))
}
