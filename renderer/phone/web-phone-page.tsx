/*
 * Decides in layers what the page of the web phone shows. Onboarding comes first, until the phone
 * is set up or has a call. After that an away status replaces the whole phone, and otherwise the
 * quick dial list stands beside it. Within the phone, a current call takes precedence over the
 * state of the connection. The dial state is held above these last choices and handed down to the
 * view that needs it.
 */
import { useAtomValue } from 'jotai'
import { useRef } from 'react'
import { useFocusAfterChange } from '@/core/keyboard/focus-after-change'
import { useIsWebPhoneSetUp } from '@/core/settings/app-settings'
import { useCallQueue } from '@/telephony/agent-queue/use-call-queue'
import { hasSoftphoneCallAtom } from '@/telephony/calls/call-list'
import { useCurrentCallOrConference } from '@/telephony/calls/use-calls'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { WebphoneStatus, webphoneStatusAtom } from '@/telephony/phone/phone-status'
import { useOnlineStatus } from '@/telephony/realtime/connection-status'
import { useToggleListPanelBySelection } from '@/ui/list/list-panel'
import { ResponsivePage } from '@/ui/list/responsive-page'
import { ExtensionSelector } from './extension-selector'
import { CallErrorView } from './in-call/call-error-view'
import { CurrentCallView } from './in-call/current-call-view'
import { OnboardingView } from './onboarding/onboarding-view'
import { AwayStatusPanel } from './out-of-call/away-status-panel'
import { ConnectingView } from './out-of-call/connecting-view'
import { OutOfCallView } from './out-of-call/out-of-call-view'
import { type DialInputState, useDialInputState } from './out-of-call/use-dial-state'
import { useRenderLoopReporter } from './out-of-call/use-render-loop-reporter'
import { QuickDial } from './quick-dial/quick-dial'
import styles from './web-phone-page.module.css'

/** The page of the web phone. */
export function WebPhonePage() {
  const isSetUp = useIsWebPhoneSetUp()
  const isOnCall = useAtomValue(hasSoftphoneCallAtom)
  // A call counts as well, so onboarding can't take the place of a call in progress.
  const isOn = isSetUp || isOnCall
  const onboarding = useRef<HTMLDivElement>(null)
  // The div carries the ref only during onboarding. Once the phone is on, React sets
  // `onboarding.current` to null, and the hook has an element to focus only on the way back.
  useFocusAfterChange(onboarding, isOn)
  return (
    <div ref={isOn ? undefined : onboarding} className={styles.page}>
      {isOn ? <ActivatedPhone /> : <OnboardingView />}
    </div>
  )
}

function ActivatedPhone() {
  const { currentCustomStatus } = useCallQueue()
  // Having no status counts as not being away, as does any availability other than 'Away'.
  return currentCustomStatus?.availability === 'Away' ? (
    <AwayView label={currentCustomStatus.name} />
  ) : (
    <WebPhoneView />
  )
}

function AwayView({ label }: { label: string }) {
  // Removes the number of a link from the address. Otherwise it would be called after the break.
  useDialInputState()
  return <AwayStatusPanel label={label} />
}

function WebPhoneView() {
  // Called here because this component stays mounted while `Phone` switches between its views.
  // `OutOfCallView`, which uses the state, is unmounted during a call or an error.
  const dialState = useDialInputState()
  // On a narrow page the list covers the phone, so it is closed when the page opens.
  useToggleListPanelBySelection('phone')
  return (
    <ResponsivePage
      header={
        <div className={styles.line}>
          <ExtensionSelector />
        </div>
      }
      listPanel={<QuickDial />}
      detailPanel={
        <div className={styles.phone}>
          <Phone dialState={dialState} />
        </div>
      }
    />
  )
}

function Phone({ dialState }: { dialState: DialInputState }) {
  // Of `phoneNumber` just the length is handed over, and of `numberToCall` just whether there is
  // one. Like the hooks below, this must stay above the early return, since React needs the same
  // hooks in each render.
  useRenderLoopReporter({
    activeTab: dialState.tab,
    search: dialState.contactSearch.search,
    phoneNumberLength: dialState.phoneNumber.length,
    hasAutoDialNumber: dialState.numberToCall !== '',
  })
  const status = useAtomValue(webphoneStatusAtom)
  const callOrConference = useCurrentCallOrConference()
  const isOnline = useOnlineStatus()
  // Checked before the connection, so that losing it doesn't replace the call on screen with an
  // error.
  if (callOrConference) {
    // The key resets the view for each call, so that a transfer that was started for one call can't apply to the
    // next.
    return <CurrentCallView key={callOrConference.activeCall.callUuid} callOrConference={callOrConference} />
  }
  // Being offline overrides the stored status: with `READY` but no network, the error view appears
  // instead of the dialer. There is no default case, so a new status needs its own case here.
  switch (isOnline ? status : WebphoneStatus.TRANSPORT_DISCONNECTED) {
    case WebphoneStatus.INITIAL:
      return <ConnectingView onRetryClick={phoneActions.resetConnection} />
    case WebphoneStatus.READY:
      return <OutOfCallView dialState={dialState} />
    // The phone is connected in this state and lacks just the microphone, hence `isConnected`
    // along with the error.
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
