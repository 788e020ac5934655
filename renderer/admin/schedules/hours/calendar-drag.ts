// Calculates the hours that the pointer selects, moves or resizes in the weekly calendar.
import type { OpeningHoursTimes } from '../events/opening-hours-changes'
import { MINUTES_IN_DAY } from '../events/times'
import { QUARTER } from './weekdays'

/** A position in the calendar: the column, where 0 is Monday, and the minute of the day. */
export interface CalendarPosition {
  column: number
  minute: number
}

/** Dragging the whole slot moves it. Dragging its start or end resizes it. */
export type DraggedSlotPart = 'whole' | 'start' | 'end'

/** Returns the quarter of an hour at the position of the pointer. */
export function getCalendarPosition(pointer: { x: number; y: number }, grid: DOMRect): CalendarPosition {
  const column = Math.floor(((pointer.x - grid.left) / grid.width) * 7)
  const minute = ((pointer.y - grid.top) / grid.height) * MINUTES_IN_DAY
  return {
    column: Math.min(6, Math.max(0, column)),
    minute: Math.min(MINUTES_IN_DAY - QUARTER, Math.max(0, Math.floor(minute / QUARTER) * QUARTER)),
  }
}

/** The columns run from Monday to Sunday, while weekday 0 is Sunday. */
export const getWeekdayOfColumn = (column: number) => (column + 1) % 7
export const toColumn = (day: number) => (day + 6) % 7

/** Returns the hours from one position to another, including both. Hours over several days are split at midnight. */
export function getHoursBetweenPositions(from: CalendarPosition, to: CalendarPosition): OpeningHoursTimes[] {
  const isBackwards = to.column < from.column || (to.column === from.column && to.minute < from.minute)
  const [first, last] = isBackwards ? [to, from] : [from, to]
  return Array.from({ length: last.column - first.column + 1 }, (_, index) => ({
    day: getWeekdayOfColumn(first.column + index),
    start: index === 0 ? first.minute : 0,
    end: first.column + index === last.column ? last.minute + QUARTER : MINUTES_IN_DAY,
  }))
}

/** Returns the hours after the pointer moved from one position to another, limited to a single day. */
export function getHoursAfterDrag(
  slot: OpeningHoursTimes,
  mode: DraggedSlotPart,
  from: CalendarPosition,
  to: CalendarPosition,
): OpeningHoursTimes {
  const minutes = to.minute - from.minute
  if (mode === 'start')
    return { ...slot, start: Math.min(Math.max(0, slot.start + minutes), slot.end - QUARTER) }
  if (mode === 'end') {
    return { ...slot, end: Math.max(Math.min(MINUTES_IN_DAY, slot.end + minutes), slot.start + QUARTER) }
  }
  const length = slot.end - slot.start
  // Hours that already end after midnight may be moved, but can't start later.
  const latest = Math.max(MINUTES_IN_DAY - length, slot.start)
  const start = Math.min(Math.max(0, slot.start + minutes), latest)
  const column = Math.min(6, Math.max(0, toColumn(slot.day) + to.column - from.column))
  return { day: getWeekdayOfColumn(column), start, end: start + length }
}
