import { useTranslation } from 'react-i18next'
import { PresenceState } from '@/telephony/sip/presence'
import { StatusDot, StatusDotColor } from '@/ui/badge/status-dot'
import type { ParkingLot } from '../../../bridge/shared-variables'
import styles from './parking-lot-menu-item-content.module.css'

export function ParkingLotMenuItemContent({ parkingLot: { label, presence } }: { parkingLot: ParkingLot }) {
  const { t } = useTranslation()
  const isOccupied = presence === PresenceState.Unavailable
  const status = isOccupied
    ? { variant: StatusDotColor.Red, text: t('webPhone.parkingSpotStatus.occupied') }
    : presence === PresenceState.Available
      ? { variant: StatusDotColor.Green, text: t('webPhone.parkingSpotStatus.available') }
      : { variant: StatusDotColor.Gray }
  return (
    <span className={styles.row}>
      <StatusDot variant={status.variant} label={<span className="visually-hidden">{status.text}</span>} />
      <span className={styles.label}>{label}</span>
      {isOccupied && <span aria-hidden>{status.text}</span>}
    </span>
  )
}
