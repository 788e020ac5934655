import { useTranslation } from 'react-i18next'
import { CountBadge } from './count-badge'
import styles from './unread-count-pill.module.css'

interface UnreadCountPillProps {
  count: number
  /** The highest count that is shown exactly. A higher one is shown as "99+", for example. */
  maxCount?: number
}

/** Shows the number of unread messages, or nothing if there are none. */
export function UnreadCountPill({ count, maxCount = 99 }: UnreadCountPillProps) {
  const { t } = useTranslation()
  if (count <= 0) return null
  const label = count > maxCount ? `${maxCount}+` : String(count)
  return (
    <>
      <CountBadge aria-hidden className={styles.pill} size="xs" count={label} />
      <span className="visually-hidden">
        {t('a11y.nav.notificationCount', { replace: { count: label } })}
      </span>
    </>
  )
}
