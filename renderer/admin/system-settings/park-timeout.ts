const SHORTEST = 30
const LONGEST = 1800
const USUAL = 300

/** In seconds. The user must confirm a longer timeout. */
export const LONG_PARK_TIMEOUT = 600

/** Returns the timeout in seconds, limited to the allowed range. Invalid text gives the default. */
export function readParkTimeout(text: string): number {
  const seconds = Math.trunc(Number(text)) || USUAL
  return Math.min(Math.max(seconds, SHORTEST), LONGEST)
}
