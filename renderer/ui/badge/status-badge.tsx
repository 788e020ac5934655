import type { AccentColorName } from '../theme/themes'
import styles from './status-badge.module.css'

interface StatusAppearance {
  label: string
  colorPalette: AccentColorName
}

/** Label and color of each status, by the value of the status. */
type StatusBadgeConfig = Record<string, StatusAppearance>

interface StatusBadgeProps {
  status: string | number | null | undefined
  config: StatusBadgeConfig
  /** Used for a status that `config` does not contain. */
  fallback?: StatusAppearance
}

export function StatusBadge({ status, config, fallback }: StatusBadgeProps) {
  const value = String(status ?? '')
  const appearance = (Object.hasOwn(config, value) ? config[value] : undefined) ??
    fallback ?? { label: value || 'Unknown', colorPalette: 'gray' }
  return (
    <span className={styles.badge} data-color-palette={appearance.colorPalette}>
      {appearance.label}
    </span>
  )
}
