import { WebphoneStatus } from '@/telephony/phone/phone-status'
import { CallControl, type CallControlProps } from '../call-controls/call-control'
import { CallingSpinner } from '../dialpad/calling-spinner'
import { CallIndicatorState, CallStateIndicator } from './call-state-indicator'
import { InCallHeader, type InCallHeaderProps } from './in-call-header'
import styles from './in-call-view.module.css'

interface InCallViewProps extends InCallHeaderProps, Omit<CallControlProps, 'isRinging'> {
  isOnline: boolean
}

/** The call that the user is in, on the whole page. */
export function InCallView({ isOnline, ...call }: InCallViewProps) {
  const isRinging =
    call.callStatus === WebphoneStatus.RINGING || call.callStatus === WebphoneStatus.CALL_CONNECTING
  return (
    <div className={styles.container}>
      <div className={styles.view}>
        <InCallHeader {...call} />
        {isRinging ? <CallingSpinner /> : <CallStateIndicator variant={findState(isOnline, call)} />}
        <CallControl {...call} isRinging={isRinging} />
      </div>
    </div>
  )
}

function findState(isOnline: boolean, call: { isOnHold: boolean; isMuted: boolean }): CallIndicatorState {
  if (!isOnline) return CallIndicatorState.Reconnecting
  if (call.isOnHold) return CallIndicatorState.Hold
  return call.isMuted ? CallIndicatorState.Mute : CallIndicatorState.Active
}
