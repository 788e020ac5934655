/*
 * Turns the actions of a call into a row of buttons and sends the clicked action with the uuid of
 * the call. One table gives each simple action its icon, color and sending method, and another
 * gives the answering actions the event they report. Clicks reach the senders through runAction,
 * which also starts a temporary lock when a call is being answered. During this lock, the row
 * leaves out the buttons that answer or reject.
 */
import { ArrowLeftRight, Pause, Phone, PhoneOff, Play, X } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { usePopupCallActions } from '@/core/desktop/popup-call-actions'
import { useSharedVariable } from '@/core/desktop/shared-variables'
import { useCallPopEnabled } from '@/core/settings/call-popup'
import { CallStatus } from '@/core/settings/call-status'
import { callActionNames } from '@/telephony/calls/call-actions'
import { isSoftphoneCall } from '@/telephony/calls/call-rules'
import { ButtonVariant } from '@/ui/button/vantri-button'
import type { IconComponent } from '@/ui/icons/icon-component'
import type { PhoneCall } from '../../../bridge/calls'
import { POPUP_BUTTON_DEFAULTS, PopupActionButton } from './popup-action-button'
import { isAnswerOrRejectAction, type PopupCallAction } from './popup-call-actions'
import styles from './popup-call-buttons.module.css'
import { ParkAndAcceptButton } from './preloaded-components'

/** If a call isn't answered after this time, answering has failed, for example without a microphone. */
const ANSWER_TIMEOUT_MS = 5_000

/**
 * Parking also needs the chosen lot, so it has a button of its own and no entry in ACTIONS.
 */
type SimpleAction = Exclude<PopupCallAction, 'parkAndAccept'>
/**
 * Leaves the methods that can be called with just a uuid, because a button calls whichever method
 * its table entry names in this way.
 */
type PopupMethod = Exclude<
  keyof ReturnType<typeof usePopupCallActions>,
  'focusMainWindow' | 'isMainWindowFocused' | 'answerCallWithParkCurrent' | 'parkCall'
>

const { Success_300, Destructive_300, Neutral_300, Default_300 } = ButtonVariant

/**
 * The Record type requires an entry for each simple action, so a new one doesn't compile until it
 * is added here.
 */
const ACTIONS: Record<SimpleAction, [IconComponent, ButtonVariant, PopupMethod]> = {
  accept: [Phone, Success_300, 'answerPhoneCall'],
  reject: [X, Destructive_300, 'rejectPhoneCall'],
  endAndAccept: [PhoneOff, Success_300, 'answerCallWithEnd'],
  holdAndAccept: [Pause, Success_300, 'answerCallWithHold'],
  switch: [ArrowLeftRight, Default_300, 'switchCall'],
  resume: [Play, Neutral_300, 'resumeCall'],
  hold: [Pause, Neutral_300, 'holdCall'],
  end: [PhoneOff, Destructive_300, 'endCall'],
  dismiss: [X, Neutral_300, 'dismissCall'],
}

/**
 * An entry here also marks the action as answering, which starts the lock in usePopupAction.
 * "reject" has no entry, so clicking it leaves the buttons in place.
 */
const ANSWER_EVENTS: Partial<Record<PopupCallAction, WebPhoneAnalyticsEvent>> = {
  accept: WebPhoneAnalyticsEvent.PopupAnswerClicked,
  endAndAccept: WebPhoneAnalyticsEvent.PopupEndAndAcceptClicked,
  holdAndAccept: WebPhoneAnalyticsEvent.PopupHoldAndAcceptClicked,
  parkAndAccept: WebPhoneAnalyticsEvent.PopupParkAndAcceptClicked,
}

interface PopupCallButtonsProps {
  call: PhoneCall
  actions: readonly PopupCallAction[]
}

/** Shows the buttons of a call. Their result is visible in the call list. */
export function PopupCallButtons({ call, actions }: PopupCallButtonsProps) {
  const { t } = useTranslation()
  const [parkingLots] = useSharedVariable('ParkingLots', [])
  const senders = usePopupCallActions()
  const { row, isAnswering, runAction } = usePopupAction()
  const { callUuid, isHoldPending = false } = call
  const isOnDeskPhone = !isSoftphoneCall(call) && call.status === CallStatus.CONNECTED

  const renderButton = (action: PopupCallAction) => {
    if (action === 'parkAndAccept') {
      return (
        <ParkAndAcceptButton
          // If the current caller hangs up, the open menu would park the one on hold instead.
          key={actions.join(' ')}
          isInPopup
          vantriButtonProps={POPUP_BUTTON_DEFAULTS}
          parkingLots={Array.isArray(parkingLots) ? parkingLots : []}
          onClickParkingLot={lot =>
            runAction(action, () => senders.answerCallWithParkCurrent(lot.targetNumber, callUuid))
          }
        />
      )
    }
    const [icon, variant, method] = ACTIONS[action]
    // During a pending hold or resume, the button is marked as busy and ignores clicks, so no
    // second request is sent. It isn't disabled.
    const isHolding = action === 'hold' || action === 'resume'
    return (
      <PopupActionButton
        // "Hold" and "Resume" share a key, so that the button keeps the focus.
        key={isHolding ? 'hold' : action}
        name={t(callActionNames.popup[action])}
        leftIcon={icon}
        variant={variant}
        aria-busy={isHolding && isHoldPending}
        onClick={() => (isHolding && isHoldPending) || runAction(action, () => senders[method](callUuid))}
      />
    )
  }
  // The row stays mounted even if the lock empties it, as with "endAndAccept reject holdAndAccept
  // parkAndAccept", where no button is left. The tabIndex of -1 lets code focus it without adding
  // a stop for the Tab key.
  return (
    <div ref={row} tabIndex={-1} className={styles.row}>
      {isOnDeskPhone && <p className={styles.note}>{t('popup.callButtons.deskPhoneActive')}</p>}
      {actions.filter(action => !(isAnswering && isAnswerOrRejectAction(action))).map(renderButton)}
    </div>
  )
}

/** Prevents answering a call twice. Allows it again if answering failed. */
function usePopupAction() {
  const hasPopup = useCallPopEnabled()
  const row = useRef<HTMLDivElement>(null)
  const [isAnswering, setIsAnswering] = useState(false)
  // Nothing here learns whether answering worked, so the lock simply ends after 5 seconds. If the
  // buttons are unmounted earlier, the cleanup drops the timer.
  useEffect(() => {
    if (!isAnswering) return
    const timer = setTimeout(() => setIsAnswering(false), ANSWER_TIMEOUT_MS)
    return () => clearTimeout(timer)
  }, [isAnswering])
  const runAction = (action: PopupCallAction, send: () => void) => {
    // Only answering actions have an event, so it also decides whether to lock the buttons and
    // move the focus.
    const event = ANSWER_EVENTS[action]
    if (event) {
      setIsAnswering(true)
      // The buttons disappear, so the focus moves to their row.
      row.current?.focus()
    }
    // Without the popup setting, the main window handles calls itself. Dismissing is always possible.
    if (!hasPopup && action !== 'dismiss') return
    // Tracked after the check above, so that clicks which send nothing aren't counted.
    if (event) telemetry.track(AnalyticsNamespace.WEB_PHONE, event)
    send()
  }
  return { row, isAnswering, runAction }
}
