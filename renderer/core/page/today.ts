import { useSyncExternalStore } from 'react'
import { getToday } from '../formats/dates'

const CHECK_INTERVAL_MS = 30_000

/**
 * Returns the current date as `2027-03-28`, and updates it after midnight. `timeZone` defaults to that of this
 * computer.
 */
export function useCurrentDate(timeZone?: string): string {
  return useSyncExternalStore(watchClock, () => getToday(timeZone).toString())
}

function watchClock(onCheck: () => void): () => void {
  const timer = setInterval(onCheck, CHECK_INTERVAL_MS)
  return () => clearInterval(timer)
}
