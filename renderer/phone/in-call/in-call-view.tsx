import { isCallUnanswered } from '@/core/settings/call-status'
import { CallControl, type CallControlBarProps } from '../call-controls/call-control'
import { CallingSpinner } from '../dialpad/calling-spinner'
import { CallIndicatorState, CallStateIndicator } from './call-state-indicator'
import { InCallHeader, type InCallHeaderProps } from './in-call-header'
import styles from './in-call-view.module.css'

interface InCallViewProps extends InCallHeaderProps, CallControlBarProps {
  /** Whether the PBX is connected. Without it the audio may continue, but the controls have no effect. */
  isPbxConnected: boolean
}

/** Shows the current call on the whole page. */
export function InCallView({ isPbxConnected, ...call }: InCallViewProps) {
  return (
    <div className={styles.container}>
      <div className={styles.view}>
        <InCallHeader {...call} />
        {isCallUnanswered(call.callStatus) ? (
          <CallingSpinner />
        ) : (
          <CallStateIndicator variant={getIndicatorState(isPbxConnected, call)} />
        )}
        <CallControl {...call} />
      </div>
    </div>
  )
}

function getIndicatorState(
  isPbxConnected: boolean,
  call: { isOnHold: boolean; isMuted: boolean },
): CallIndicatorState {
  if (!isPbxConnected) return CallIndicatorState.Reconnecting
  if (call.isOnHold) return CallIndicatorState.Hold
  return call.isMuted ? CallIndicatorState.Mute : CallIndicatorState.Active
}
