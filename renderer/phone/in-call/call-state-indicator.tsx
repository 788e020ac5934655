import type { ParseKeys } from 'i18next'
import { AudioLines, MicOff, Pause, RefreshCw } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { IconComponent } from '@/ui/icons/icon-component'
import styles from './call-state-indicator.module.css'

export const CallIndicatorState = {
  Active: 'active',
  Hold: 'hold',
  Mute: 'mute',
  Reconnecting: 'reconnecting',
} as const
export type CallIndicatorState = (typeof CallIndicatorState)[keyof typeof CallIndicatorState]

const APPEARANCES: Record<CallIndicatorState, { icon: IconComponent; textKey?: ParseKeys }> = {
  active: { icon: AudioLines },
  hold: { icon: Pause, textKey: 'callSoundIndicator.onHold' },
  mute: { icon: MicOff, textKey: 'callSoundIndicator.muted' },
  reconnecting: { icon: RefreshCw, textKey: 'callSoundIndicator.reconnecting' },
}

/** Shows the state of the call with a large icon. */
export function CallStateIndicator({ variant }: { variant: CallIndicatorState }) {
  const { t } = useTranslation()
  const { icon: Icon, textKey } = APPEARANCES[variant]
  return (
    <div className={styles.indicator} data-state={variant}>
      <div className={styles.ring} />
      <div className={styles.core}>
        <Icon className={styles.icon} aria-hidden />
        {textKey && <p>{t(textKey)}</p>}
      </div>
    </div>
  )
}
