import { type ReactNode, useId } from 'react'
import { Toolbar } from '../button/toolbar'
import { classNames } from '../theme/class-names'
import styles from './detail-section.module.css'

interface DetailSectionProps {
  title: ReactNode
  /** Buttons that are visible while the section is hovered or contains the focus. Together they are one tab stop. */
  actions?: ReactNode
  /** Whether the buttons are always visible. Each of them is then a tab stop. */
  areActionsAlwaysVisible?: boolean
  tone?: 'warning'
  children: ReactNode
}

/** One of the titled sections that a record's details consist of. */
export function DetailSection({
  title,
  actions,
  areActionsAlwaysVisible,
  tone,
  children,
}: DetailSectionProps) {
  const titleId = useId()
  return (
    <section className={styles.section} data-tone={tone}>
      <header className={styles.header}>
        <h3 id={titleId}>{title}</h3>
        {actions &&
          (areActionsAlwaysVisible ? (
            <div className={styles.actions}>{actions}</div>
          ) : (
            <Toolbar labelledBy={titleId} className={classNames(styles.actions, styles.hoverOnly)}>
              {actions}
            </Toolbar>
          ))}
      </header>
      {children}
    </section>
  )
}
