import { useSyncExternalStore } from 'react'
import { getToday } from '../formats/dates'

const LOOK_EVERY_MS = 30_000

/**
 * Returns the current date as `2027-03-28`, and updates it after midnight. `timeZone` defaults to that of this
 * computer.
 */
export function useCurrentDate(timeZone?: string): string {
  return useSyncExternalStore(followClock, () => getToday(timeZone).toString())
}

function followClock(onLook: () => void): () => void {
  const timer = setInterval(onLook, LOOK_EVERY_MS)
  return () => clearInterval(timer)
}
