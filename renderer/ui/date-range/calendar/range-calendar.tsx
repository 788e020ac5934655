/*
 * Lets the user pick a range by mouse or keyboard in two adjacent months. The parent owns the
 * range: a click derives the next one from `value` and passes it to `onChange`. The calendar
 * itself keeps the visible months with their focusable day, and the last range it showed, by which
 * it notices that `value` has changed.
 */
import { CalendarDate, type CalendarDateTime, toCalendarDate } from '@internationalized/date'
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { type KeyboardEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { getMaxInputYear } from '@/core/formats/dates'
import { IconButton, IconButtonVariant } from '../../button/icon-button'
import type { DateTimeRange } from '../date-range-presets'
import { CalendarMonthGrid } from './calendar-month-grid'
import {
  createInitialCalendarView,
  getCalendarViewWithDay,
  getDayForKeyPress,
  getRangeAfterSelection,
} from './months'
import styles from './range-calendar.module.css'

/**
 * The arrow keys stop at this day, and the previous button is disabled once its month comes first.
 */
const FIRST_DAY = new CalendarDate(2000, 1, 1)

interface RangeCalendarProps {
  value: DateTimeRange
  /** The current date in the time zone of the range. */
  today: CalendarDate
  onChange: (range: DateTimeRange) => void
}

/** Two months side by side, in which the user selects the first and the last day of a range. */
export function RangeCalendar({ value, today, onChange }: RangeCalendarProps) {
  const { t } = useTranslation()
  const calendar = useRef<HTMLDivElement>(null)
  const [view, setView] = useState(() => createInitialCalendarView(value, today))
  const [shownRange, setShownRange] = useState(value)
  const lastDay = new CalendarDate(getMaxInputYear(), 12, 31)

  // When a date was typed, the calendar shows its month.
  const changedBound = (['after', 'before'] as const).find(
    bound => toDay(value[bound]) !== toDay(shownRange[bound]),
  )
  // Setting state while rendering makes React render again at once. `shownRange` has to be updated
  // here, or the condition would stay true and the renders would never end.
  if (changedBound) {
    setShownRange(value)
    // A bound that was cleared has no day to show, so the focusable day and the months stay as
    // they are.
    setView(getCalendarViewWithDay(view, toCalendarDate(value[changedBound] ?? view.focusableDay)))
  }
  // The focusable day moves along, so that the visible months keep a tab stop. From 31 May, one
  // month ahead is 30 June.
  const changeMonth = (months: number) =>
    setView({
      firstMonth: view.firstMonth.add({ months }),
      focusableDay: view.focusableDay.add({ months }),
    })
  const handleKeyDown = (event: KeyboardEvent) => {
    const day = getDayForKeyPress(event.key, view.focusableDay)
    if (!day) return
    // Comes before the check of the limits, so that an arrow key doesn't scroll the page at the
    // first or last day either.
    event.preventDefault()
    if (day.compare(FIRST_DAY) < 0 || day.compare(lastDay) > 0) return
    // The new tab index must be in the DOM before the next line searches for it, and the day may
    // be in a month that wasn't visible yet.
    flushSync(() => setView(getCalendarViewWithDay(view, day)))
    calendar.current?.querySelector<HTMLElement>('td > [tabindex="0"]')?.focus()
  }
  const renderMonth = (month: CalendarDate) => (
    <CalendarMonthGrid
      month={month}
      range={value}
      focusableDay={view.focusableDay}
      today={today}
      onKeyDown={handleKeyDown}
      onSelect={day => {
        setView(getCalendarViewWithDay(view, day))
        onChange(getRangeAfterSelection(value, day))
      }}
    />
  )
  // The next button is disabled if the month after this one starts after `lastDay`, which is when
  // this is December of the last year.
  const secondMonth = view.firstMonth.add({ months: 1 })
  return (
    <div ref={calendar} className={styles.calendar}>
      <IconButton
        className={styles.previous}
        actionIcon={ChevronLeft}
        variant={IconButtonVariant.Default_100}
        size="sm"
        tooltipText={t('dateTimeRangeModal.previousMonth')}
        disabled={view.firstMonth.compare(FIRST_DAY) <= 0}
        onClick={() => changeMonth(-1)}
      />
      <IconButton
        className={styles.next}
        actionIcon={ChevronRight}
        variant={IconButtonVariant.Default_100}
        size="sm"
        tooltipText={t('dateTimeRangeModal.nextMonth')}
        disabled={secondMonth.add({ months: 1 }).compare(lastDay) > 0}
        onClick={() => changeMonth(1)}
      />
      {renderMonth(view.firstMonth)}
      {renderMonth(secondMonth)}
    </div>
  )
}

/**
 * Returns a string, because two date objects for the same day are not identical. Without the time,
 * a change from 09:00 to 10:00 doesn't move the calendar.
 */
function toDay(time: CalendarDateTime | undefined): string | undefined {
  return time && toCalendarDate(time).toString()
}
