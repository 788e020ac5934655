import { type ReactNode, useId } from 'react'
import { Toolbar } from '../button/toolbar'
import { classNames } from '../theme/class-names'
import styles from './detail-section.module.css'

interface DetailSectionProps {
  title: ReactNode
  /** Buttons that show while the pointer or the keyboard is in the section. The Tab key stops once for all of them. */
  actions?: ReactNode
  /** Always shows the buttons, each with its own stop of the Tab key. */
  areActionsSteady?: boolean
  tone?: 'warning'
  children: ReactNode
}

/** One thing that is told of a record, among others below each other. */
export function DetailSection({ title, actions, areActionsSteady, tone, children }: DetailSectionProps) {
  const titleId = useId()
  return (
    <section className={styles.section} data-tone={tone}>
      <header className={styles.header}>
        <h3 id={titleId}>{title}</h3>
        {actions &&
          (areActionsSteady ? (
            <div className={styles.actions}>{actions}</div>
          ) : (
            <Toolbar labelledBy={titleId} className={classNames(styles.actions, styles.passing)}>
              {actions}
            </Toolbar>
          ))}
      </header>
      {children}
    </section>
  )
}
