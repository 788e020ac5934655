import { Link } from 'react-router'
import { createDateFormatter } from '@/core/formats/date-formatter'
import { appI18n } from '@/core/texts/app-i18n'
import styles from './date-time-cell.module.css'

interface DateTimeCellProps {
  /** Date and time in ISO 8601 format. */
  moment: string
  /** Address of the record. Without it, the cell is not a link. */
  to?: string
  /** Accessible name of the link. */
  openLabel?: string
  isCurrent?: boolean
}

/** The date and time of a row. As a link, it opens the record for keyboard users. */
export function DateTimeCell({ moment, to, openLabel, isCurrent = false }: DateTimeCellProps) {
  const { time, date } = formatDateTimeParts(moment)
  const texts = (
    <>
      <span className={styles.time}>{time}</span> <span className={styles.date}>{date}</span>
    </>
  )
  return to ? (
    <Link
      to={to}
      className={styles.cell}
      aria-label={openLabel}
      aria-current={isCurrent || undefined}
      onClick={event => event.stopPropagation()}
    >
      {texts}
    </Link>
  ) : (
    <div className={styles.cell}>{texts}</div>
  )
}

/** Returns the time and the date of an ISO 8601 text as rows show them. Both are empty if the text is invalid. */
export function formatDateTimeParts(moment: string): { time: string; date: string } {
  const instant = new Date(moment || Number.NaN)
  // Formatting an invalid date throws an error, which would unmount the whole list.
  if (Number.isNaN(instant.getTime())) return { time: '', date: '' }
  return {
    time: createDateFormatter(appI18n.language, { timeStyle: 'short' }).format(instant),
    date: createDateFormatter(appI18n.language, { dateStyle: 'medium' }).format(instant),
  }
}
