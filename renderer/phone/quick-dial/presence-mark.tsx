import { PresenceState } from '@/telephony/sip/presence'
import { StatusDot, StatusDotColor } from '@/ui/badge/status-dot'
import styles from './presence-mark.module.css'

const COLORS = {
  [PresenceState.Available]: StatusDotColor.Green,
  [PresenceState.Connecting]: StatusDotColor.Red,
  [PresenceState.Unavailable]: StatusDotColor.Red,
  [PresenceState.Unknown]: StatusDotColor.Gray,
} as const

/** Whoever shows it says the same in words. */
export function PresenceMark({ presence = PresenceState.Unknown }: { presence: PresenceState | undefined }) {
  return (
    <span className={presence === PresenceState.Connecting ? styles.ringing : styles.still}>
      <StatusDot variant={COLORS[presence]} />
    </span>
  )
}
