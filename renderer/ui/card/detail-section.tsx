import type { ReactNode } from 'react'
import styles from './detail-section.module.css'

interface DetailSectionProps {
  title: ReactNode
  /** Buttons that show while the pointer or the keyboard is in the section … */
  actions?: ReactNode
  /** … or always, where people come for them. */
  areActionsSteady?: boolean
  tone?: 'warning'
  children: ReactNode
}

/** One thing that is told of a record, among others below each other. */
export function DetailSection({ title, actions, areActionsSteady, tone, children }: DetailSectionProps) {
  return (
    <section className={styles.section} data-tone={tone}>
      <header className={styles.header}>
        <h3>{title}</h3>
        {actions && (
          <div className={styles.actions} data-steady={areActionsSteady}>
            {actions}
          </div>
        )}
      </header>
      {children}
    </section>
  )
}
