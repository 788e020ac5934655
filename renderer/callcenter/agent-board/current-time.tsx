import { createDateFormat } from '@/core/formats/date-format'
import { appI18n } from '@/core/texts/app-i18n'
import styles from './current-time.module.css'

/** For a board on the wall. */
export function CurrentTime({ now }: { now: number }) {
  const { language } = appI18n
  return (
    <p className={styles.clock}>
      <strong>{createDateFormat(language, { timeStyle: 'short' }).format(now)}</strong>{' '}
      {createDateFormat(language, { weekday: 'long' }).format(now)}
    </p>
  )
}
