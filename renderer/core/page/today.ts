import { today } from '@internationalized/date'
import { useSyncExternalStore } from 'react'
import { startOfDay } from '../formats/dates'

const LOOK_EVERY_MS = 30_000

/**
 * When the present day began. The component is drawn again once another day has begun. Where days count by another
 * clock than this machine's, `getNow` tells what it shows.
 */
export function useToday(getNow = () => new Date()): number {
  return useSyncExternalStore(followClock, () => startOfDay(getNow()).getTime())
}

/** The date by the clocks of that zone, as 2027-03-28. The component is drawn again once there is another. */
export function useDateIn(timeZone: string): string {
  return useSyncExternalStore(followClock, () => today(timeZone).toString())
}

function followClock(onLook: () => void): () => void {
  const timer = setInterval(onLook, LOOK_EVERY_MS)
  return () => clearInterval(timer)
}
