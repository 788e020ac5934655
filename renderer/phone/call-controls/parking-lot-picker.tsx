import { useTranslation } from 'react-i18next'
import { PresenceState } from '@/telephony/sip/presence'
import { StatusDot, StatusDotColor } from '@/ui/badge/status-dot'
import type { ParkingLot } from '../../../bridge/shared-variables'
import { getPresenceLabel, PresenceTargetKind } from './presence-label'
import { ReferCallTextButton, TransferTargetRow } from './target-row'

interface ParkingLotPickerProps {
  parkingLots: readonly ParkingLot[]
  onParkCall: (targetNumber: string) => void
}

export function ParkingLotPicker({ parkingLots, onParkCall }: ParkingLotPickerProps) {
  return (
    <ul>
      {parkingLots.map(({ id, label, targetNumber, presence }) => (
        <li key={id}>
          <ParkTargetButton
            parkName={label}
            parkExtension={targetNumber}
            presence={presence ?? PresenceState.Unknown}
            onPark={onParkCall}
          />
        </li>
      ))}
    </ul>
  )
}

interface ParkTargetButtonProps {
  parkName: string
  parkExtension: string
  presence: PresenceState
  onPark: (parkExtension: string) => void
}

function ParkTargetButton({ parkName, parkExtension, presence, onPark }: ParkTargetButtonProps) {
  const { t } = useTranslation()
  const label = getPresenceLabel(t, presence, PresenceTargetKind.Parking)
  return (
    <TransferTargetRow
      mark={
        <StatusDot variant={getColor(presence)} label={<span className="visually-hidden">{label}</span>} />
      }
      name={parkName}
    >
      {presence !== PresenceState.Unavailable && (
        <ReferCallTextButton
          text={t('parkTarget.buttonText')}
          ariaLabel={t('parkTarget.buttonAriaLabel', { replace: { name: parkName } })}
          onClick={() => onPark(parkExtension)}
        />
      )}
    </TransferTargetRow>
  )
}

function getColor(presence: PresenceState): StatusDotColor {
  if (presence === PresenceState.Available) return StatusDotColor.Green
  return presence === PresenceState.Unavailable ? StatusDotColor.Red : StatusDotColor.Gray
}
