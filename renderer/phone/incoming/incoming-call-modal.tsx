import { useAtomValue } from 'jotai'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { usePopupCallActions } from '@/core/desktop/popup-call-actions'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { getShellBridge } from '@/core/platform/platform'
import { useCallPopEnabled } from '@/core/settings/call-popup'
import { useCallActions, usePendingInvitation } from '@/telephony/calls/use-calls'
import { useTrackedParkingLots } from '@/telephony/phone/use-phone-endpoint'
import { PresenceState } from '@/telephony/sip/presence'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import type { PhoneCall } from '../../../bridge/calls'
import { useCallButtonGuard } from '../call-button-guard'
import { watchPopupCallActions } from '../popup/watch-popup-call-actions'
import { pendingCallAutoRejectReasonAtom, watchCallsToReject } from './auto-reject'
import { IncomingCallControls } from './incoming-call-controls'
import styles from './incoming-call-controls.module.css'

/** Shows a dialog for each incoming call, unless the popup window shows it. Rejects unwanted calls. */
export function IncomingCallModal() {
  useEffect(watchCallsToReject, [])
  useEffect(watchPopupCallActions, [])
  const parkingLots = useTrackedParkingLots()
  useEffect(() => {
    const lots = parkingLots.map(lot => ({ ...lot, presence: lot.presence ?? PresenceState.Unknown }))
    getShellBridge()?.sharedVariables.setValue('ParkingLots', lots)
  }, [parkingLots])

  const call = usePendingInvitation()
  const isAutoRejected = useAtomValue(pendingCallAutoRejectReasonAtom) !== null
  const isShownInPopup = useCallPopEnabled()
  return !isShownInPopup && !isAutoRejected && call && <IncomingCallDialog call={call} />
}

function IncomingCallDialog({ call }: { call: PhoneCall }) {
  const { t } = useTranslation()
  const { callUuid, isPageOrIntercom = false } = call
  const { focusMainWindow } = usePopupCallActions()
  // biome-ignore lint/correctness/useExhaustiveDependencies: each call brings the window to the front once
  useEffect(focusMainWindow, [callUuid])
  // The dialog appears under the pointer, and its buttons move when their number changes.
  const buttonGuard = useCallButtonGuard(`${callUuid} ${useCallActions(callUuid).join(' ')}`)
  const title = t('incomingCallModal.newCallFrom')
  const name = isPageOrIntercom
    ? t('popup.callItem.pageIntercom')
    : call.name || t('popup.callItem.unknownCaller')
  const number = isPageOrIntercom ? '' : formatPhoneNumber(call.number) || t('calls.detail.unknownNumber')
  return (
    <ModalDialog
      open
      closeButton={false}
      closeDisabled
      takesFocus={false}
      ariaLabel={[title, name, number].filter(Boolean).join(' ')}
    >
      <div ref={buttonGuard}>
        <IncomingCallControls callUuid={callUuid}>
          <p className={styles.title}>{title}</p>
          <p className={styles.name}>{name}</p>
          <p className={styles.number}>{number}</p>
        </IncomingCallControls>
      </div>
    </ModalDialog>
  )
}
