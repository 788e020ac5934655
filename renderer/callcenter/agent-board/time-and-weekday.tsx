import { createDateFormatter } from '@/core/formats/date-formatter'
import { appI18n } from '@/core/texts/app-i18n'
import styles from './time-and-weekday.module.css'

/** Shows the time and weekday, for a board on a wall screen. */
export function TimeAndWeekday({ now }: { now: number }) {
  const { language } = appI18n
  return (
    <p className={styles.clock}>
      <strong>{createDateFormatter(language, { timeStyle: 'short' }).format(now)}</strong>{' '}
      {createDateFormatter(language, { weekday: 'long' }).format(now)}
    </p>
  )
}
