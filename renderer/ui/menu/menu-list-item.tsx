import type { ComponentProps, CSSProperties, ReactNode } from 'react'
import { classNames } from '../theme/class-names'
import styles from './menu-list-item.module.css'

interface MenuListItemProps {
  primaryText?: ReactNode
  isDestructive?: boolean
  secondaryText?: ReactNode
  /** The maximum number of lines of the secondary text. */
  secondaryTextClamp?: number
  secondaryTextProps?: ComponentProps<'span'>
  leftContent?: ReactNode
  rightContent?: ReactNode
  width?: string | number
  /** Replaces all other content. */
  children?: ReactNode
}

/** The content of a row in a menu. */
export function MenuListItem({
  primaryText,
  isDestructive,
  secondaryText,
  secondaryTextClamp,
  secondaryTextProps,
  leftContent,
  rightContent,
  width,
  children,
}: MenuListItemProps) {
  const clamp: CSSProperties | undefined = secondaryTextClamp
    ? { WebkitLineClamp: secondaryTextClamp }
    : undefined
  return (
    <div className={styles.item} style={{ width }}>
      {children ?? (
        <>
          {leftContent}
          <span className={styles.texts}>
            <span className={classNames(styles.primary, isDestructive && styles.destructive)}>
              {primaryText}
            </span>
            {secondaryText && (
              <span
                {...secondaryTextProps}
                className={classNames(
                  styles.secondary,
                  clamp && styles.clamped,
                  secondaryTextProps?.className,
                )}
                style={{ ...clamp, ...secondaryTextProps?.style }}
              >
                {secondaryText}
              </span>
            )}
          </span>
          {rightContent}
        </>
      )}
    </div>
  )
}
