/*
 * Renders one month as a table of day buttons and marks the days that belong to the range. It
 * keeps no state: clicks and key presses go to the callbacks, and the new range and focusable day
 * come back as props. One day has the tab index 0, so that Tab stops once in the calendar and the
 * arrow keys do the rest.
 */
import { type CalendarDate, isSameDay, toCalendarDate } from '@internationalized/date'
import { type KeyboardEventHandler, useId } from 'react'
import type { DateTimeRange } from '../date-range-presets'
import { CALENDAR_LOCALE, listWeeks } from './months'
import styles from './range-calendar.module.css'

/**
 * The dates are converted to midnight UTC below, so they have to be formatted in UTC too. In a
 * time zone west of it, 1 May would appear as April.
 */
const MONTH_YEAR_FORMAT = new Intl.DateTimeFormat(CALENDAR_LOCALE, {
  month: 'long',
  year: 'numeric',
  timeZone: 'UTC',
})
const DAY_FORMAT = new Intl.DateTimeFormat(CALENDAR_LOCALE, { dateStyle: 'full', timeZone: 'UTC' })
/**
 * Days 2 to 8 run from Sunday to Saturday, the order of the columns in `listWeeks`. The row code
 * below looks up names by that index.
 */
const WEEKDAYS = [2, 3, 4, 5, 6, 7, 8].map(day => {
  // 2 January 2000 was a Sunday.
  const date = new Date(2000, 0, day)
  return {
    name: date.toLocaleDateString(CALENDAR_LOCALE, { weekday: 'long' }),
    letter: date.toLocaleDateString(CALENDAR_LOCALE, { weekday: 'narrow' }),
  }
})

interface CalendarMonthGridProps {
  month: CalendarDate
  range: DateTimeRange
  /** The day that is the only tab stop of the calendar. */
  focusableDay: CalendarDate
  today: CalendarDate
  onKeyDown: KeyboardEventHandler
  onSelect: (day: CalendarDate) => void
}

export function CalendarMonthGrid({
  month,
  range,
  focusableDay,
  today,
  onKeyDown,
  onSelect,
}: CalendarMonthGridProps) {
  const titleId = useId()
  return (
    <div className={styles.month}>
      <h3 id={titleId} className={styles.title} aria-live="polite">
        {MONTH_YEAR_FORMAT.format(month.toDate('UTC'))}
      </h3>
      {/* biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: in a grid, screen readers pass the arrow keys on to the page */}
      <table role="grid" aria-labelledby={titleId} className={styles.grid} onKeyDown={onKeyDown}>
        <thead>
          <tr>
            {WEEKDAYS.map(({ name, letter }) => (
              <th key={name} scope="col" abbr={name}>
                {letter}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {listWeeks(month).map(({ week, days }) => (
            <tr key={week} aria-hidden={!days.some(Boolean)}>
              {days.map((day, weekday) => {
                const key = WEEKDAYS[weekday]?.name
                // Days of adjacent months are undefined. Their empty cells keep the other days in
                // the right columns.
                if (!day) return <td key={key} aria-hidden />
                const position = getPositionInRange(range, day)
                return (
                  <td key={key} data-position={position}>
                    <button
                      type="button"
                      tabIndex={isSameDay(day, focusableDay) ? 0 : -1}
                      aria-label={DAY_FORMAT.format(day.toDate('UTC'))}
                      aria-pressed={position !== undefined}
                      aria-current={isSameDay(day, today) ? 'date' : undefined}
                      onClick={() => onSelect(day)}
                    >
                      {day.day}
                    </button>
                  </td>
                )
              })}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}

/** Returns the position of a day in the range, or undefined for a day outside of it. */
function getPositionInRange({ after, before }: DateTimeRange, day: CalendarDate) {
  // A range that has only an end marks no day.
  if (!after) return undefined
  const isFirst = isSameDay(day, after)
  // `CalendarDate.compare` ignores the time, so a range from 00:00 to 23:59 on 8 May gives 0 and
  // the day is 'only'. In a reversed range, just the start is marked.
  if (!before || toCalendarDate(before).compare(after) <= 0) return isFirst ? 'only' : undefined
  if (isFirst) return 'first'
  if (isSameDay(day, before)) return 'last'
  // From 7 to 9 May, only the 8th gets here as 'between', since the bounds have returned above.
  return day.compare(after) > 0 && day.compare(before) < 0 ? 'between' : undefined
}
