// What a pointer does on the calendar of a week: it marks free hours, or moves and stretches those that are there.
import type { SlotTimes } from '../events/schedule-event'
import { MINUTES_IN_DAY } from '../events/times'
import { QUARTER } from './weekdays'

/** A place on the calendar: the column, 0 for Monday, and the minute of the day. */
export interface Place {
  column: number
  minute: number
}

export type Grip = 'whole' | 'start' | 'end'

/** The quarter hour that the pointer is in. */
export function findPlace(pointer: { x: number; y: number }, grid: DOMRect): Place {
  const column = Math.floor(((pointer.x - grid.left) / grid.width) * 7)
  const minute = ((pointer.y - grid.top) / grid.height) * MINUTES_IN_DAY
  return {
    column: Math.min(6, Math.max(0, column)),
    minute: Math.min(MINUTES_IN_DAY - QUARTER, Math.max(0, Math.floor(minute / QUARTER) * QUARTER)),
  }
}

/** Monday stands first, and Sunday last. */
export const toDay = (column: number) => (column + 1) % 7
export const toColumn = (day: number) => (day + 6) % 7

/** Free hours from one place to the other, both included; on several days each goes on to midnight. */
export function markHours(from: Place, to: Place): SlotTimes[] {
  const isBackwards = to.column < from.column || (to.column === from.column && to.minute < from.minute)
  const [first, last] = isBackwards ? [to, from] : [from, to]
  return Array.from({ length: last.column - first.column + 1 }, (_, index) => ({
    day: toDay(first.column + index),
    start: index === 0 ? first.minute : 0,
    end: first.column + index === last.column ? last.minute + QUARTER : MINUTES_IN_DAY,
  }))
}

/** The hours after the pointer has gone from one place to the other. A day has room for all of them. */
export function dragHours(slot: SlotTimes, grip: Grip, from: Place, to: Place): SlotTimes {
  const by = to.minute - from.minute
  if (grip === 'start') return { ...slot, start: Math.min(Math.max(0, slot.start + by), slot.end - QUARTER) }
  if (grip === 'end') {
    return { ...slot, end: Math.max(Math.min(MINUTES_IN_DAY, slot.end + by), slot.start + QUARTER) }
  }
  const length = slot.end - slot.start
  // What goes on past midnight keeps doing so, but begins no later.
  const latest = Math.max(MINUTES_IN_DAY - length, slot.start)
  const start = Math.min(Math.max(0, slot.start + by), latest)
  const column = Math.min(6, Math.max(0, toColumn(slot.day) + to.column - from.column))
  return { day: toDay(column), start, end: start + length }
}
