import { Activity } from 'lucide-react'
import type { HealthLevel } from './health'
import styles from './health-indicator.module.css'

/** An icon with a pulsing dot in the color of the state. */
export function HealthIndicator({ level }: { level: HealthLevel }) {
  return (
    <span className={styles.indicator}>
      <Activity size={20} aria-hidden />
      <HealthDot level={level} pulse />
    </span>
  )
}

export function HealthDot({ level, pulse = false }: { level: HealthLevel; pulse?: boolean }) {
  return <span className={styles.dot} data-level={level} data-pulse={pulse || undefined} aria-hidden />
}
