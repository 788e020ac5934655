const MIN_SECONDS = 30
const MAX_SECONDS = 1800
const DEFAULT_SECONDS = 300

/** In seconds. The user must confirm a longer timeout. */
export const LONG_PARK_TIMEOUT = 600

/** Returns the timeout in seconds, limited to the allowed range. Invalid text gives the default. */
export function normalizeParkTimeout(text: string): number {
  const seconds = Math.trunc(Number(text)) || DEFAULT_SECONDS
  return Math.min(Math.max(seconds, MIN_SECONDS), MAX_SECONDS)
}
