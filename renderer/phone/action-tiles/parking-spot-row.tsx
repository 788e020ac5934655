import { useTranslation } from 'react-i18next'
import { PresenceState } from '@/telephony/sip/presence'
import { StatusDot, StatusDotColor } from '@/ui/badge/status-dot'
import styles from './parking-spot-row.module.css'

/** As the PBX tells it, or the main window the popup. */
export interface ParkingLot {
  id: number
  label: string
  targetNumber: string
  presence?: PresenceState | undefined
}

export function ParkingSpotRow({ parkingLot: { label, presence } }: { parkingLot: ParkingLot }) {
  const { t } = useTranslation()
  const isOccupied = presence === PresenceState.Unavailable
  const look = isOccupied
    ? { variant: StatusDotColor.Red, text: t('webPhone.parkingSpotStatus.occupied') }
    : presence === PresenceState.Available
      ? { variant: StatusDotColor.Green, text: t('webPhone.parkingSpotStatus.available') }
      : { variant: StatusDotColor.Gray }
  return (
    <span className={styles.row}>
      <StatusDot variant={look.variant} label={<span className="visually-hidden">{look.text}</span>} />
      <span className={styles.label}>{label}</span>
      {isOccupied && <span aria-hidden>{look.text}</span>}
    </span>
  )
}
