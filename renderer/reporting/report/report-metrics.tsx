import { useEffect, useState } from 'react'
import styles from './report-metrics.module.css'

const COUNT_UP_MS = 850

export interface LabeledMetricValue {
  value: number
  label: string
  subtitle?: string
  isPercentage?: boolean
}

/** The figures above a report, or four placeholders while they load. */
export function ReportMetrics({ metrics }: { metrics: readonly LabeledMetricValue[] | undefined }) {
  if (!metrics) {
    return (
      <div className={styles.counters} aria-hidden>
        {[1, 2, 3, 4].map(index => (
          <div key={index} className={styles.waiting} />
        ))}
      </div>
    )
  }
  return (
    <dl className={styles.counters}>
      {metrics.map(({ label, subtitle, value, isPercentage }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the counters keep their order while their labels change
        <div key={index} className={styles.counter}>
          <dt>{label}</dt>
          <dd className={styles.value}>
            <CountUp key={value} value={value} />
            {isPercentage && '%'}
          </dd>
          {subtitle && <dd>{subtitle}</dd>}
        </div>
      ))}
    </dl>
  )
}

/** Counts up from 0, and slows down towards the value. */
function CountUp({ value }: { value: number }) {
  const [share, setShare] = useState(0)
  useEffect(() => {
    const duration = matchMedia('(prefers-reduced-motion: reduce)').matches ? 1 : COUNT_UP_MS
    const startedAt = performance.now()
    const step = () => {
      const progress = Math.min((performance.now() - startedAt) / duration, 1)
      setShare(1 - (1 - progress) ** 5)
      if (progress < 1) frame = requestAnimationFrame(step)
    }
    let frame = requestAnimationFrame(step)
    return () => cancelAnimationFrame(frame)
  }, [])
  return Math.round(value * share).toLocaleString()
}
