import { type CSSProperties, type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { classNames } from '../theme/class-names'
import styles from './list-item.module.css'

interface ListItemProps {
  title?: ReactNode
  subTitle?: ReactNode
  date?: ReactNode
  time?: ReactNode
  /** It is the chosen row. */
  activated?: boolean
  /** False leaves room for the dot, so that rows with and without one line up; null leaves none. */
  shouldShowUnreadDot?: boolean | null
  isUnread?: boolean
  onClick?: () => void
  height?: CSSProperties['height']
  styleType?: 'default' | 'fax'
  Thumbnail?: ReactNode
}

/** The usual row of a list: two lines, each with a time at its end. */
export function ListItem({
  title,
  subTitle,
  date,
  time,
  activated = false,
  shouldShowUnreadDot = false,
  isUnread = shouldShowUnreadDot === true,
  onClick,
  height,
  styleType = 'default',
  Thumbnail,
}: ListItemProps) {
  const { t } = useTranslation()
  const id = useId()
  const described = { unread: isUnread, subtitle: subTitle, date, time }
  const description = Object.entries(described).flatMap(([name, part]) => (part ? `${id}-${name}` : []))
  const texts = (
    <>
      {isUnread && (
        <span id={`${id}-unread`} className="visually-hidden">
          {t('listItem.unreadStatus')}
        </span>
      )}
      {shouldShowUnreadDot && <span className={styles.dot} />}
      <span className={classNames(styles.lines, shouldShowUnreadDot === false && styles.indented)}>
        <span className={styles.line}>
          <span id={`${id}-title`} className={styles.title}>
            {title}
          </span>
          {date && (
            <span id={`${id}-date`} className={styles.moment}>
              {date}
            </span>
          )}
        </span>
        <span className={styles.line}>
          <span id={`${id}-subtitle`} className={styles.subtitle}>
            {subTitle}
          </span>
          {time && (
            <span id={`${id}-time`} className={styles.moment}>
              {time}
            </span>
          )}
        </span>
      </span>
    </>
  )
  return (
    <div
      className={classNames(styles.item, styles[styleType], activated && styles.activated)}
      style={{ height }}
    >
      {Thumbnail}
      {onClick ? (
        <button
          type="button"
          className={styles.texts}
          onClick={onClick}
          aria-current={activated || undefined}
          aria-labelledby={title ? `${id}-title` : undefined}
          aria-describedby={description.join(' ') || undefined}
        >
          {texts}
        </button>
      ) : (
        <div className={styles.texts}>{texts}</div>
      )}
    </div>
  )
}
