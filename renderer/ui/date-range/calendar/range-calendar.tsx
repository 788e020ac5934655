import { ChevronLeft, ChevronRight } from 'lucide-react'
import { type KeyboardEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { getMaxInputYear, isSameDay } from '@/core/formats/dates'
import { IconButton, IconButtonVariant } from '../../button/icon-button'
import type { DateTimeRange } from '../date-range-presets'
import { CalendarMonthGrid } from './calendar-month-grid'
import { addMonths, chooseDay, findDayForKey, openView, reveal } from './months'
import styles from './range-calendar.module.css'

const FIRST_DAY = new Date(2000, 0, 1)

interface RangeCalendarProps {
  value: DateTimeRange
  /** The present day where the range counts. */
  today: Date
  onChange: (range: DateTimeRange) => void
}

/** Two months side by side, in which a range is chosen by its first and its last day. */
export function RangeCalendar({ value, today, onChange }: RangeCalendarProps) {
  const { t } = useTranslation()
  const days = useRef<HTMLDivElement>(null)
  const [view, setView] = useState(() => openView(value, today))
  const [shown, setShown] = useState(value)
  const lastDay = new Date(getMaxInputYear(), 11, 31)

  // A day that was typed comes into view.
  const changed = (['after', 'before'] as const).find(bound => !isSameDay(value[bound], shown[bound]))
  if (changed) {
    setShown(value)
    setView(reveal(view, value[changed] ?? view.reached))
  }
  const turn = (months: number) =>
    setView({
      firstMonth: addMonths(view.firstMonth, months),
      reached: addMonths(view.reached, months),
    })
  const moveByKey = (event: KeyboardEvent) => {
    const day = findDayForKey(event.key, view.reached)
    if (!day) return
    event.preventDefault()
    if (day < FIRST_DAY || day > lastDay) return
    flushSync(() => setView(reveal(view, day)))
    days.current?.querySelector<HTMLElement>('td > [tabindex="0"]')?.focus()
  }
  const drawMonth = (month: Date) => (
    <CalendarMonthGrid
      month={month}
      range={value}
      reached={view.reached}
      today={today}
      onKeyDown={moveByKey}
      onChoose={day => {
        setView(reveal(view, day))
        onChange(chooseDay(value, day))
      }}
    />
  )
  const secondMonth = addMonths(view.firstMonth, 1)
  return (
    <div ref={days} className={styles.calendar}>
      <IconButton
        className={styles.previous}
        actionIcon={ChevronLeft}
        variant={IconButtonVariant.Default_100}
        size="sm"
        tooltipText={t('dateTimeRangeModal.previousMonth')}
        disabled={view.firstMonth <= FIRST_DAY}
        onClick={() => turn(-1)}
      />
      <IconButton
        className={styles.next}
        actionIcon={ChevronRight}
        variant={IconButtonVariant.Default_100}
        size="sm"
        tooltipText={t('dateTimeRangeModal.nextMonth')}
        disabled={addMonths(secondMonth, 1) > lastDay}
        onClick={() => turn(1)}
      />
      {drawMonth(view.firstMonth)}
      {drawMonth(secondMonth)}
    </div>
  )
}
