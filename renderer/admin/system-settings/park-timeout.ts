const SHORTEST = 30
const LONGEST = 1800
const USUAL = 300

/** For longer than this nobody leaves a caller parked by mistake. */
export const LONG_PARK_TIMEOUT = 600

/** How long a call stays parked, in seconds, whatever somebody has typed. */
export function readParkTimeout(text: string): number {
  const seconds = Math.trunc(Number(text)) || USUAL
  return Math.min(Math.max(seconds, SHORTEST), LONGEST)
}
