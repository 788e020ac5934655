import { getLocalTimeZone, resetLocalTimeZone } from '@internationalized/date'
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

/**
 * Returns a text that changes whenever times must be formatted again: at midnight, because of labels such as "Today", and
 * when the computer gets another time zone.
 */
export function useCurrentDateAndZone(): string {
  return useSyncExternalStore(watchClock, () => `${getToday()} ${getLocalTimeZone()}`)
}

function watchClock(onCheck: () => void): () => void {
  const timer = setInterval(() => {
    // The library caches the time zone.
    if (new Intl.DateTimeFormat().resolvedOptions().timeZone !== getLocalTimeZone()) resetLocalTimeZone()
    onCheck()
  }, CHECK_INTERVAL_MS)
  return () => clearInterval(timer)
}
