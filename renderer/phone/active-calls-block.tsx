// Shows the current calls in the navigation, with their controls, on every page.
import { useAtomValue } from 'jotai'
import { Merge, Plus, Split } from 'lucide-react'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { ClickToCallMode } from '@/core/settings/stored-settings'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { callListAtom, currentCallAtom, hasCallsAtom } from '@/telephony/calls/call-list'
import { isAtMaxCallLimit, isSoftphoneCall } from '@/telephony/calls/call-rules'
import { useConferenceCallState, useCurrentCallOrConference } from '@/telephony/calls/use-calls'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { useConnectivityAlert } from '@/telephony/realtime/use-connectivity-alert'
import { TransportConnectionState, transportConnectionStateAtom } from '@/telephony/sip/sip-state'
import { findOpenDialog } from '@/ui/dialog/dialog-focus'
import { setModalState } from '@/ui/dialog/modal-state'
import { reserveDialogMargin, USABLE_DURING_DIALOGS_ATTRIBUTES } from '@/ui/dialog/usable-during-dialogs'
import { moveFocusOnRemoval } from '@/ui/list/neighbor-focus'
import { CallCardButton } from './active-calls/call-buttons'
import { CallCard } from './active-calls/call-card'
import { CompactCallCard } from './active-calls/compact-call-card'
import styles from './active-calls-block.module.css'
import { useCallButtonGuard } from './call-button-guard'
import { connectCallers } from './connect-callers'
import { useFeedbackPromptAfterCalls } from './feedback/feedback-prompt'
import { getMergeableCallUuids } from './mergeable-calls'
import { useMainWindowCallPredicate } from './use-main-window-call-predicate'

interface ActiveCallsBlockProps {
  /** Whether the navigation is collapsed. Only the state of each call is shown then. */
  isCollapsed: boolean
}

export function ActiveCallsBlock({ isCollapsed }: ActiveCallsBlockProps) {
  const hasCalls = useAtomValue(hasCallsAtom)
  useFeedbackPromptAfterCalls()
  useConnectivityAlert({ playConnectionChangeSound: useAtomSlice(currentCallAtom, Boolean) })
  return (
    <div ref={registerPanel} className={styles.panel} {...USABLE_DURING_DIALOGS_ATTRIBUTES}>
      {hasCalls && <CallCards isCollapsed={isCollapsed} />}
    </div>
  )
}

function registerPanel(panel: HTMLDivElement) {
  const releaseDialogMargin = reserveDialogMargin(panel)
  // When the last call ends, the focus moves to the open dialog, if there is one, or to the navigation.
  const unwatchFocus = moveFocusOnRemoval(
    panel,
    () => findOpenDialog() ?? panel.parentElement?.querySelector('[aria-current]'),
  )
  return () => {
    releaseDialogMargin()
    unwatchFocus()
  }
}

function CallCards({ isCollapsed }: ActiveCallsBlockProps) {
  const { t } = useTranslation()
  const titleId = useId()
  const callOrConference = useCurrentCallOrConference()
  const isConnected = useAtomValue(transportConnectionStateAtom) === TransportConnectionState.CONNECTED
  const conference = useConferenceCallState()
  const activeConference = conference && conference.calls.length > 1 ? conference : undefined
  const others = [...useAtomValue(callListAtom).values()]
    .filter(useMainWindowCallPredicate())
    // Softphone calls can be heard and ended even without a connection to the PBX.
    .filter(call => isConnected || isSoftphoneCall(call))
    .filter(call => !activeConference?.calls.includes(call))
  // When a call ends, the next card moves to its place.
  const buttonGuard = useCallButtonGuard(
    [activeConference && 'conference', ...others.map(call => call.callUuid)].join(' '),
  )
  if (!activeConference && others.length === 0) return null
  return (
    <section ref={buttonGuard} aria-labelledby={titleId}>
      <header className={isCollapsed ? 'visually-hidden' : styles.header}>
        <h2 id={titleId}>{t('webPhoneExtras.activeCall')}</h2>
        {!isCollapsed && <ListButton isInConference={activeConference !== undefined} />}
      </header>
      <ul>
        {activeConference && <CompactCallCard conference={activeConference} isCollapsed={isCollapsed} />}
        {others.map(call => (
          <CallCard key={call.callUuid} {...{ call, callOrConference, isCollapsed }} />
        ))}
      </ul>
    </section>
  )
}

/**
 * Starts another call. At the maximum number of calls, merges them or splits their conference instead. These buttons have
 * different keys, because a dialog returns the focus to the button that opened it: Space would merge the calls.
 */
function ListButton({ isInConference }: { isInConference: boolean }) {
  const { t } = useTranslation()
  const calls = useAtomValue(callListAtom)
  if (!isAtMaxCallLimit(calls)) {
    const openNewCall = () =>
      setModalState('callModal', { open: true, overrideCallMode: ClickToCallMode.WEBPHONE })
    return (
      <CallCardButton
        key="new"
        actionIcon={Plus}
        tooltipText={t('webPhone.tooltip.newCall')}
        aria-haspopup="dialog"
        onClick={openNewCall}
      />
    )
  }
  if (isInConference) {
    const name = t('callControlButton.splitConference')
    return (
      <CallCardButton key="split" actionIcon={Split} tooltipText={name} onClick={phoneActions.splitCalls} />
    )
  }
  const mergeableCalls = getMergeableCallUuids(calls)
  return (
    <CallCardButton
      actionIcon={Merge}
      tooltipText={t('webPhone.tooltip.mergeCalls')}
      disabled={mergeableCalls.length < 2}
      onClick={() => connectCallers(mergeableCalls, phoneActions.mergeCalls)}
    />
  )
}
