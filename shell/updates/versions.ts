// Parses the versions and dates in the list of release channels.

/** Returns the three numbers of a version, or null if the text is anything else. */
function parseVersionNumbers(text: unknown): number[] | null {
  if (typeof text !== 'string' || !/^\d+\.\d+\.\d+$/.test(text.trim())) return null
  const parts = text.trim().split('.').map(Number)
  return parts.every(Number.isSafeInteger) ? parts : null
}

/** Returns the version without surrounding spaces, or null if it is invalid. */
export function getValidVersion(text: unknown): string | null {
  return parseVersionNumbers(text) && String(text).trim()
}

/** Returns false if one of the versions is invalid. */
export function isVersionLower(version: unknown, otherVersion: unknown): boolean {
  const [left, right] = [parseVersionNumbers(version), parseVersionNumbers(otherVersion)]
  if (!left || !right) return false
  const index = left.findIndex((part, position) => part !== right[position])
  return index >= 0 && Number(left[index]) < Number(right[index])
}

/** Returns the date if it is written as `YYYY-MM-DD` and exists, otherwise null. */
export function getValidIsoDate(text: unknown): string | null {
  if (typeof text !== 'string' || !/^\d{4}-\d\d-\d\d$/.test(text)) return null
  const day = new Date(`${text}T00:00:00Z`)
  return !Number.isNaN(day.getTime()) && day.toISOString().startsWith(text) ? text : null
}
