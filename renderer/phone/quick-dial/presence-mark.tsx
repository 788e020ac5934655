import { PresenceState } from '@/telephony/sip/presence'
import { StatusDot, StatusDotColor } from '@/ui/badge/status-dot'
import styles from './presence-mark.module.css'

const COLORS = {
  [PresenceState.Available]: StatusDotColor.Green,
  [PresenceState.Connecting]: StatusDotColor.Red,
  [PresenceState.Unavailable]: StatusDotColor.Red,
  [PresenceState.Unknown]: StatusDotColor.Gray,
} as const

/** A colored dot for the presence. The parent must also show it as text. */
export function PresenceMark({ presence = PresenceState.Unknown }: { presence: PresenceState | undefined }) {
  return (
    <span className={presence === PresenceState.Connecting ? styles.ringing : styles.still}>
      <StatusDot variant={COLORS[presence]} />
    </span>
  )
}
