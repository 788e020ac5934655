import { useSyncExternalStore } from 'react'
import { getToday } from '../formats/dates'

const LOOK_EVERY_MS = 30_000

/** Returns the present date by the clocks of a time zone or of this computer, as 2027-03-28, and renders the next one. */
export function useDateIn(timeZone?: string): string {
  return useSyncExternalStore(followClock, () => getToday(timeZone).toString())
}

function followClock(onLook: () => void): () => void {
  const timer = setInterval(onLook, LOOK_EVERY_MS)
  return () => clearInterval(timer)
}
