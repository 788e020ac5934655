import { createDateFormat } from '@/core/formats/date-format'
import { appI18n } from '@/core/texts/app-i18n'
import styles from './current-time.module.css'

/** Shows the time and weekday, for a board on a wall screen. */
export function CurrentTime({ now }: { now: number }) {
  const { language } = appI18n
  return (
    <p className={styles.clock}>
      <strong>{createDateFormat(language, { timeStyle: 'short' }).format(now)}</strong>{' '}
      {createDateFormat(language, { weekday: 'long' }).format(now)}
    </p>
  )
}
