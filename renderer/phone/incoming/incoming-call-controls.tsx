import { Fragment, type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { maskDigitRuns } from '@/core/logging/private-data'
import { coverBriefly, hasUserJustClicked } from '@/core/page/accidental-clicks'
import { createUserLogger } from '@/core/session/use-logger'
import { Ringtone, useAppSetting } from '@/core/settings/stored-settings'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { callActionNames } from '@/telephony/calls/call-actions'
import { callListAtom, getCalls } from '@/telephony/calls/call-list'
import { isAtMaxCallLimit, isConnectedNotOnHold } from '@/telephony/calls/call-rules'
import { useCallActions, useCurrentCall } from '@/telephony/calls/use-calls'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { useTrackedParkingLots } from '@/telephony/phone/use-phone-endpoint'
import CALL_WAITING_RINGTONE_URL from '../../../assets/incoming-call-waiting-ringtone.mp3'
import { CallActionVariant, IncomingCallActionTile } from '../action-tiles/incoming-call-action-tile'
import { ParkAndAcceptButton } from '../action-tiles/park-and-accept-button'
import { ALLOWS_KEYPAD_BEHIND_DIALOG_ATTRIBUTE } from '../dialpad/keypad-rules'
import { SoundWhileMounted } from '../sound-while-mounted'
import styles from './incoming-call-controls.module.css'
import { IncomingCallFocusController } from './incoming-call-focus-controller'

const logger = createUserLogger('IncomingCallModal')

interface IncomingCallControlsProps {
  callUuid: string
  /** Name and number of the caller. */
  children: ReactNode
}

/** Plays the ringtone and shows the options for an incoming call, depending on the other calls. */
export function IncomingCallControls({ callUuid, children }: IncomingCallControlsProps) {
  const { t } = useTranslation()
  const activeCall = useCurrentCall()
  const actions = useCallActions(callUuid)
  const shownActions = actions.join(' ')
  const isSilent = useAppSetting(settings => settings.webPhone.ringtone === Ringtone.SILENT)
  const isTalking = useAtomSlice(callListAtom, calls => [...calls.values()].some(isConnectedNotOnHold))
  const parkingLots = useTrackedParkingLots()
  // Support needs this log line when users report a missing option.
  const logOptions = useEffectEvent(() =>
    logger.info('IncomingCallModal button visibility check', {
      callUuid,
      activeCallExists: activeCall !== undefined,
      activeCallStatus: activeCall?.status,
      activeCallUuid: activeCall?.callUuid,
      // Crash reports contain this line, so only an extension stays readable.
      activeCallNumber: activeCall && maskDigitRuns(activeCall.number),
      activeCallIsOnHold: activeCall?.isOnHold,
      isAtMaxCallLimit: isAtMaxCallLimit(getCalls()),
      shownActions,
    }),
  )
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of these values changes the options
  useEffect(() => logOptions(), [callUuid, activeCall?.callUuid, shownActions])
  const [answeredUuid, setAnsweredUuid] = useState<string>()
  const isAnswering = answeredUuid === callUuid
  const options = useRef<HTMLDivElement>(null)
  const acceptTile = useRef<HTMLButtonElement>(null)
  const focusController = useRef<IncomingCallFocusController>(null)
  useEffect(() => {
    if (!options.current) return
    // During another call there is no default option, so the group gets the focus instead of a tile.
    const controller = new IncomingCallFocusController(
      options.current,
      () => acceptTile.current ?? options.current,
    )
    focusController.current = controller
    return () => controller.close()
  }, [])
  useLayoutEffect(() => {
    const { current: element } = options
    return () => {
      if (element && !hasUserJustClicked()) coverBriefly(element.getBoundingClientRect())
    }
  }, [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of these values changes what the tiles do
  useEffect(() => focusController.current?.restart(), [callUuid, shownActions])

  const answer = async (event: WebPhoneAnalyticsEvent, runAction: () => Promise<void>) => {
    if (isAnswering) return
    telemetry.track(AnalyticsNamespace.WEB_PHONE, event)
    setAnsweredUuid(callUuid)
    // Answering fails without a microphone. The call keeps ringing then, so the options are enabled again.
    await runAction().finally(() => setAnsweredUuid(uuid => (uuid === callUuid ? undefined : uuid)))
  }
  const accept = () =>
    answer(WebPhoneAnalyticsEvent.ModalAnswerClicked, () => phoneActions.answerCall(callUuid))
  const endAndAccept = () =>
    answer(WebPhoneAnalyticsEvent.ModalEndAndAcceptClicked, () =>
      phoneActions.answerCallWithEndCurrent(callUuid),
    )
  const holdAndAccept = () =>
    answer(WebPhoneAnalyticsEvent.ModalHoldAndAcceptClicked, () =>
      phoneActions.answerCallWithHoldCurrent(callUuid),
    )
  const parkAndAccept = (lotNumber: string) =>
    answer(WebPhoneAnalyticsEvent.ModalParkAndAcceptClicked, () =>
      phoneActions.answerCallWithParkCurrent(lotNumber, callUuid),
    )
  const reject = () => {
    void phoneActions.rejectCall(callUuid)
    telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.InviteRejectedClick)
  }
  return (
    <div
      ref={options}
      tabIndex={-1}
      className={styles.call}
      aria-busy={isAnswering}
      {...{ [ALLOWS_KEYPAD_BEHIND_DIALOG_ATTRIBUTE]: '' }}
    >
      {children}
      {/* New tiles lose the focus, so that a key press never reaches another call than the user meant. */}
      <Fragment key={callUuid}>
        {!isAnswering && (
          <SoundWhileMounted
            id="incoming-call-tone"
            url={CALL_WAITING_RINGTONE_URL}
            isSilent={isSilent}
            // A repeated ringtone would drown the voice of the current caller.
            isLooping={!isTalking}
          />
        )}
        <div className={styles.tiles}>
          <IncomingCallActionTile variant={CallActionVariant.Reject} onClick={reject}>
            {t(callActionNames.dialog.reject)}
          </IncomingCallActionTile>
          {actions.includes('endAndAccept') ? (
            <IncomingCallActionTile key="end" variant={CallActionVariant.EndAndAccept} onClick={endAndAccept}>
              {t(callActionNames.dialog.endAndAccept)}
            </IncomingCallActionTile>
          ) : (
            <IncomingCallActionTile
              key="accept"
              ref={acceptTile}
              variant={CallActionVariant.Accept}
              onClick={accept}
            >
              {t(callActionNames.dialog.accept)}
            </IncomingCallActionTile>
          )}
        </div>
        {actions.includes('holdAndAccept') && (
          <div className={styles.tiles}>
            <IncomingCallActionTile variant={CallActionVariant.HoldAndAccept} onClick={holdAndAccept}>
              {t(callActionNames.dialog.holdAndAccept)}
            </IncomingCallActionTile>
            <ParkAndAcceptButton
              // If the current caller hangs up, the open menu would park the one on hold instead.
              key={shownActions}
              // Without parking lots, the button is an empty space.
              parkingLots={actions.includes('parkAndAccept') ? parkingLots : []}
              onClickParkingLot={lot => parkAndAccept(lot.targetNumber)}
            >
              {t(callActionNames.dialog.parkAndAccept)}
            </ParkAndAcceptButton>
          </div>
        )}
      </Fragment>
    </div>
  )
}
