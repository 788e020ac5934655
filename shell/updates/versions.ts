// Versions and days as releases are demanded by them.

/** Three numbers and nothing else; null for any other text. */
function parseVersion(text: unknown): number[] | null {
  if (typeof text !== 'string' || !/^\d+\.\d+\.\d+$/.test(text.trim())) return null
  const parts = text.trim().split('.').map(Number)
  return parts.every(Number.isSafeInteger) ? parts : null
}

/** The version without what surrounds it; null when it is none. */
export function readVersion(text: unknown): string | null {
  return parseVersion(text) && String(text).trim()
}

/** What is no version is lower than nothing, and nothing is lower than it. */
export function isVersionLower(version: unknown, than: unknown): boolean {
  const [left, right] = [parseVersion(version), parseVersion(than)]
  if (!left || !right) return false
  const index = left.findIndex((part, place) => part !== right[place])
  return index >= 0 && Number(left[index]) < Number(right[index])
}

/** `YYYY-MM-DD`; null for what the calendar doesn't have. */
export function readDay(text: unknown): string | null {
  if (typeof text !== 'string' || !/^\d{4}-\d\d-\d\d$/.test(text)) return null
  const day = new Date(`${text}T00:00:00Z`)
  return !Number.isNaN(day.getTime()) && day.toISOString().startsWith(text) ? text : null
}
