/*
 * Renders one row of a list and ties its texts together for assistive technology. The props are
 * first reduced to a list of ids, which the opener refers to, and the elements further down carry
 * the same ids. The title becomes a link if `to` is set, else a button if `onClick` is set, else
 * plain text without any of these attributes.
 */
import { type CSSProperties, type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { classNames } from '../theme/class-names'
import styles from './list-item.module.css'

interface ListItemProps {
  title?: ReactNode
  subTitle?: ReactNode
  date?: ReactNode
  time?: ReactNode
  /** The row is selected. */
  activated?: boolean
  /** `false` leaves space for the dot, so that rows with and without one line up. `null` leaves no space. */
  shouldShowUnreadDot?: boolean | null
  /**
   * Follows the dot by default. Set it alone to announce a row as unread without showing a dot.
   */
  isUnread?: boolean
  /**
   * Also runs when the row is a link.
   */
  onClick?: () => void
  /** Makes the row a link to this address instead of a button. */
  to?: string
  height?: CSSProperties['height']
  styleType?: 'default' | 'fax'
  Thumbnail?: ReactNode
}

/** The usual row of a list: two lines of text, with the date and the time at their ends. */
export function ListItem({
  title,
  subTitle,
  date,
  time,
  activated = false,
  shouldShowUnreadDot = false,
  isUnread = shouldShowUnreadDot === true,
  onClick,
  to,
  height,
  styleType = 'default',
  Thumbnail,
}: ListItemProps) {
  const { t } = useTranslation()
  const id = useId()
  // The key order is the reading order. The keys are also the id suffixes used in the markup
  // below, so change both together.
  const described = { unread: isUnread, subtitle: subTitle, date, time }
  // Empty parts are skipped: with just a subtitle and a date, this gives the ids ending in
  // `-subtitle` and `-date`. With no parts it is undefined, which omits the attribute.
  const description =
    Object.entries(described)
      .flatMap(([name, part]) => (part ? `${id}-${name}` : []))
      .join(' ') || undefined
  // Without a title the opener would have no name, so the other texts then name it instead of
  // describing it.
  const opener = {
    id: `${id}-title`,
    className: classNames(styles.title, styles.opener),
    'aria-current': activated || undefined,
    'aria-labelledby': title ? undefined : description,
    'aria-describedby': title ? description : undefined,
  }
  return (
    <div
      className={classNames(styles.item, styles[styleType], activated && styles.activated)}
      style={{ height }}
    >
      {Thumbnail}
      <div className={styles.texts}>
        {isUnread && (
          <span id={`${id}-unread`} className="visually-hidden">
            {t('listItem.unreadStatus')}
          </span>
        )}
        {shouldShowUnreadDot && <span className={styles.dot} />}
        <div className={classNames(styles.lines, shouldShowUnreadDot === false && styles.indented)}>
          <div className={styles.line}>
            {to ? (
              <Link {...opener} to={to} onClick={onClick}>
                {title}
              </Link>
            ) : onClick ? (
              <button {...opener} type="button" onClick={onClick}>
                {title}
              </button>
            ) : (
              <span className={styles.title}>{title}</span>
            )}
            {date && (
              <span id={`${id}-date`} className={styles.moment}>
                {date}
              </span>
            )}
          </div>
          <div className={styles.line}>
            <span id={`${id}-subtitle`} className={styles.subtitle}>
              {subTitle}
            </span>
            {time && (
              <span id={`${id}-time`} className={styles.moment}>
                {time}
              </span>
            )}
          </div>
        </div>
      </div>
    </div>
  )
}
