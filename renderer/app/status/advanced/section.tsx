import type { ReactNode } from 'react'
import type { HealthLevel } from '../health'
import { HealthDot } from '../health-indicator'
import styles from './section.module.css'

interface DiagnosticsSectionProps {
  title: string
  level?: HealthLevel
  children: ReactNode
}

export function DiagnosticsSection({ title, level, children }: DiagnosticsSectionProps) {
  return (
    <section className={styles.section}>
      <h3>
        {level && <HealthDot level={level} />}
        {title}
      </h3>
      {children}
    </section>
  )
}

export function DiagnosticsRow({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div className={styles.row}>
      <span>{label}</span>
      <code>{children}</code>
    </div>
  )
}
