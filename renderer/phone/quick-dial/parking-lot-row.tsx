/*
 * Renders one parking lot, whose presence and the user's current call together choose its single
 * button. An occupied lot offers to pick up its call, even during another call. Otherwise a
 * current call can be parked there, and without one the button calls the lot. Picking up is also a
 * plain call to `targetNumber`.
 */
import { Phone, SquareParking } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useLineOrLotPresence } from '@/telephony/phone/use-line-or-lot-presence'
import { PARK_TARGET_PREFIX, PresenceState } from '@/telephony/sip/presence'
import { getPresenceLabel, PresenceTargetKind } from '../call-controls/presence-label'
import { useStartCall } from '../out-of-call/use-start-call'
import { PresenceMark } from './presence-mark'
import { QuickDialIconButton, QuickDialRow } from './quick-dial-row'
import { useCurrentCallActions } from './use-current-call-actions'

export interface StoredTrackedParkingLot {
  id: number
  label: string
  targetNumber: string
}

/** Shows a parking lot, with buttons to park the current call or retrieve the parked one. */
export function QuickDialParkingLotRow({ lot: { label, targetNumber } }: { lot: StoredTrackedParkingLot }) {
  const { t } = useTranslation()
  // The prefix belongs to the presence key alone: the lot 5901 is looked up as `park+5901`, while
  // calling and parking take the bare `5901`.
  const presence = useLineOrLotPresence(PARK_TARGET_PREFIX + targetNumber)
  // `hasCall` chooses the park button and `canTransfer` merely enables it. An unanswered call
  // therefore shows the button disabled instead of offering to call the lot.
  const { hasCall, canTransfer, park } = useCurrentCallActions()
  const startCall = useStartCall()
  const status = getPresenceLabel(t, presence, PresenceTargetKind.Parking)
  const names = { name: label, status }
  return (
    <QuickDialRow mark={<PresenceMark presence={presence} />} name={label} detail={status}>
      {presence === PresenceState.Unavailable ? (
        <QuickDialIconButton
          icon={Phone}
          tooltip={t('quickDialListItem.tooltip.pickUpCall')}
          ariaLabel={t('quickDialListItem.ariaLabel.pickUpCall', names)}
          onClick={() => startCall(targetNumber)}
        />
      ) : hasCall ? (
        <QuickDialIconButton
          icon={SquareParking}
          tooltip={t('quickDialListItem.tooltip.parkCall')}
          ariaLabel={t('quickDialListItem.ariaLabel.parkCall', names)}
          disabled={!canTransfer}
          onClick={() => park(targetNumber)}
        />
      ) : (
        <QuickDialIconButton
          icon={Phone}
          tooltip={t('quickDialListItem.tooltip.startCall')}
          ariaLabel={t('quickDialListItem.ariaLabel.startCallWithStatus', names)}
          onClick={() => startCall(targetNumber)}
        />
      )}
    </QuickDialRow>
  )
}
