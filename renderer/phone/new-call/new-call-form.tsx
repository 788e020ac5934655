/*
 * Switches between three views: the form for a new call, the progress of a placed call, and a
 * message for users who have no line and no web phone. `placedCall` decides this: `call` sets it
 * before the phone answers, a failed desk phone call marks it as failed, and trying again clears
 * it. A call in progress closes the view through `onDone` after a short display, whereas a failed
 * one stays until the user acts.
 */
import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { formatPhoneNumberInput, isSamePhoneNumber, toDialableNumber } from '@/core/formats/phone-numbers'
import { useUserSession } from '@/core/session/use-user-session'
import { useIsWebPhoneSetUp } from '@/core/settings/app-settings'
import { ClickToCallMode, useAppSetting } from '@/core/settings/stored-settings'
import { useLastOutboundPhoneNumber } from '@/telephony/caller-id/use-last-outbound-phone-number'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { type CallTarget, getCallTargetNumber } from '@/ui/dialog/call-target'
import { CallerIdCombobox } from './caller-id-combobox'
import styles from './new-call.module.css'
import { NewCallProgress, type PlacedCall } from './new-call-progress'
import { NewCallTargetForm } from './new-call-target-form'
import { NoLineMessage } from './no-line-message'

const PROGRESS_DISPLAY_MS = 2000

interface NewCallFormProps {
  callee: CallTarget | undefined
  overrideCallMode: ClickToCallMode | undefined
  /** Called once the callee is being called, but not after a call to another number. */
  onCallPlaced: (() => void) | undefined
  /** False during the closing animation. */
  isOpen: boolean
  onDone: () => void
  targetRef: RefObject<HTMLInputElement | null>
}

/** Asks whom to call and from which phone, then shows the progress of the call. */
export function NewCallForm({
  callee: initialCallee,
  overrideCallMode,
  onCallPlaced,
  isOpen,
  onDone,
  targetRef,
}: NewCallFormProps) {
  // Holds the callee that prefills the form. It is cleared on a new attempt, while `initialCallee`
  // stays available for the comparison in `call`.
  const [callee, setCallee] = useState(initialCallee)
  const [placedCall, setPlacedCall] = useState<PlacedCall>()
  const [callerId] = useLastOutboundPhoneNumber()
  const canSelectCallerId = useAppSetting(settings => settings.webPhone.enableCallerIdSelection)
  // Lines that aren't loaded yet give undefined here, not 0, so the form is shown until the list
  // is known to be empty.
  const hasNoOwnLine = useUserSession(session => session.pbxExtensions?.length === 0)
  const canUseWebPhone = useIsWebPhoneSetUp()

  // A ref, because the desk phone call outlasts the render that started it. After the await,
  // `isOpen` would still have its old value, but the ref tells whether the view is open now.
  const isVisible = useRef(false)
  useEffect(() => {
    isVisible.current = isOpen
    return () => {
      isVisible.current = false
    }
  }, [isOpen])

  const isInProgress = placedCall !== undefined && !placedCall.hasFailed
  // Keeps `onDone` out of the dependencies of the effect. Otherwise a new function from the parent
  // would restart the 2000 ms on each render.
  const finish = useEffectEvent(onDone)
  useEffect(() => {
    if (!isInProgress) return
    const timer = setTimeout(() => finish(), PROGRESS_DISPLAY_MS)
    // Also runs when the call fails within that time, so the failure message isn't closed by the
    // timer.
    return () => clearTimeout(timer)
  }, [isInProgress])

  const callByDeskPhone = async (number: string): Promise<boolean> => {
    telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.ClickToCallDeskPhone)
    const isStarted = await phoneActions.startDeskPhoneCall(number, () => isVisible.current)
    if (!isStarted && isVisible.current) {
      setPlacedCall({ number, mode: ClickToCallMode.CLICK_TO_CALL, hasFailed: true })
    }
    return isStarted
  }
  const callByWebPhone = (number: string): Promise<boolean> => {
    telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.ClickToCallWebPhone)
    telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.StartCallFromModal)
    // When the number is still that of the callee, the whole target is passed on instead of the
    // bare number. After a new attempt `callee` is undefined, so the number itself is called.
    const isCallee = callee && isSamePhoneNumber(getCallTargetNumber(callee), number)
    return phoneActions.startCall(isCallee ? callee : number, callerId?.number)
  }
  const call = async (number: string, mode: ClickToCallMode) => {
    // Shows the progress at once instead of waiting for the start of the call. The display time
    // therefore counts from here.
    setPlacedCall({ number, mode, hasFailed: false })
    const isStarted = await (mode === ClickToCallMode.WEBPHONE ? callByWebPhone : callByDeskPhone)(number)
    // Compares with the initial callee rather than with `callee`, so retyping the original number
    // after a failure still counts.
    const isInitialCallee = initialCallee && isSamePhoneNumber(getCallTargetNumber(initialCallee), number)
    if (isStarted && isInitialCallee) onCallPlaced?.()
  }
  if (placedCall) {
    const tryAgain = () => {
      // Must happen before the form is mounted again, since it takes its initial number only at
      // that moment.
      setCallee(undefined)
      // Renders the form synchronously. Without it, the input would not exist yet when the next
      // line moves the focus there.
      flushSync(() => setPlacedCall(undefined))
      targetRef.current?.focus()
    }
    return <NewCallProgress {...placedCall} onTryAgain={tryAgain} />
  }
  if (hasNoOwnLine && !canUseWebPhone) return <NoLineMessage />
  return (
    <div className={styles.fields}>
      {canSelectCallerId && <CallerIdCombobox />}
      <NewCallTargetForm
        initialNumber={callee ? formatPhoneNumberInput(toDialableNumber(getCallTargetNumber(callee))) : ''}
        hasLabel={canSelectCallerId}
        preferredMode={overrideCallMode}
        inputRef={targetRef}
        onCall={call}
      />
    </div>
  )
}
