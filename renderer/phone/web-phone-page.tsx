import { useAtomValue } from 'jotai'
import { useCanUseWebPhone } from '@/core/settings/app-settings'
import { changeAppSettings } from '@/core/settings/stored-settings'
import { useCallQueue } from '@/telephony/agent-queue/use-call-queue'
import { useActiveCall } from '@/telephony/calls/use-calls'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { WebphoneStatus, webphoneStatusAtom } from '@/telephony/phone/phone-status'
import { useOnlineStatus } from '@/telephony/realtime/connection-status'
import { CallErrorView } from './in-call/call-error-view'
import { CurrentCallView } from './in-call/current-call-view'
import { OnboardingView } from './onboarding/onboarding-view'
import { AwayStatusPanel } from './out-of-call/away-status-panel'
import { ConnectingView } from './out-of-call/connecting-view'
import { OutOfCallView } from './out-of-call/out-of-call-view'
import { useDialState } from './out-of-call/use-dial-state'
import { useRenderLoopReporter } from './out-of-call/use-render-loop-reporter'
import styles from './web-phone-page.module.css'

/** The phone as a page of its own. */
export function WebPhonePage() {
  return (
    <div className={styles.page}>
      {useCanUseWebPhone() ? (
        <ActivatedPhone />
      ) : (
        <OnboardingView onActivateButtonClick={() => changeAppSettings('webPhone', { isEnabled: true })} />
      )}
    </div>
  )
}

function ActivatedPhone() {
  const { currentCustomStatus } = useCallQueue()
  return currentCustomStatus?.availability === 'Away' ? (
    <AwayStatusPanel label={currentCustomStatus.label} />
  ) : (
    <WebPhoneView />
  )
}

function WebPhoneView() {
  const dialState = useDialState()
  useRenderLoopReporter({
    phoneNumberLength: dialState.phoneNumber.length,
    hasAutoDialNumber: dialState.numberToCall !== '',
  })
  const status = useAtomValue(webphoneStatusAtom)
  const activeCall = useActiveCall()
  const isOnline = useOnlineStatus()
  switch (isOnline ? status : WebphoneStatus.TRANSPORT_DISCONNECTED) {
    case WebphoneStatus.INITIAL:
      return <ConnectingView onRetryClick={phoneActions.resetConnection} />
    case WebphoneStatus.READY:
      return <OutOfCallView dialState={dialState} />
    case WebphoneStatus.CALL_CONNECTING:
    case WebphoneStatus.RINGING:
    case WebphoneStatus.CALL_ACTIVE:
      // What was begun for one call, such as a transfer, must not happen to the next.
      return activeCall && <CurrentCallView key={activeCall.callUuid} activeCall={activeCall} />
    case WebphoneStatus.MIC_DENIED:
      return <CallErrorView isMicPermissionDenied isConnected onRetryClick={phoneActions.resetConnection} />
    case WebphoneStatus.ERROR:
    case WebphoneStatus.TRANSPORT_DISCONNECTED:
      return (
        <CallErrorView
          isMicPermissionDenied={false}
          isConnected={false}
          onRetryClick={phoneActions.resetConnection}
        />
      )
  }
}
