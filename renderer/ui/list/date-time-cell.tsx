import { Link } from 'react-router'
import { createDateFormat, type DateFormat } from '@/core/formats/date-format'
import { appI18n } from '@/core/texts/app-i18n'
import styles from './date-time-cell.module.css'

interface DateTimeCellProps {
  /** ISO 8601 */
  moment: string
  /** Where the row's record stands. */
  to?: string
  /** Names the way there. */
  openLabel?: string
  isCurrent?: boolean
}

/** When the entry of a row was, and for the keyboard the way to its record. */
export function DateTimeCell({ moment, to, openLabel, isCurrent = false }: DateTimeCellProps) {
  const { time, date } = formatMoment(moment)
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

interface MomentFormats {
  time: DateFormat
  date: DateFormat
}

const formatsByLanguage = new Map<string, MomentFormats>()

/** As rows tell it, also in the names of their buttons. */
export function formatMoment(moment: string): { time: string; date: string } {
  const { time, date } = getFormats(appI18n.language)
  const instant = new Date(moment || Number.NaN)
  // One record without its moment would take the whole list away.
  if (Number.isNaN(instant.getTime())) return { time: '', date: '' }
  return { time: time.format(instant), date: date.format(instant) }
}

/** Made once: that takes longer than to draw the rest of a row. */
function getFormats(language: string): MomentFormats {
  const formats = formatsByLanguage.get(language) ?? {
    time: createDateFormat(language, { timeStyle: 'short' }),
    date: createDateFormat(language, { dateStyle: 'medium' }),
  }
  formatsByLanguage.set(language, formats)
  return formats
}
