import { Check } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { RoomStatus } from '@/core/service/hotels'
import { StatusBadge } from '@/ui/badge/status-badge'
import { Modal } from '@/ui/dialog/modal'
import { formatDateTimeInTimeZone } from '../clock/moments'
import type { CurrentHotel } from '../records/hotel'
import { useListStatusText } from '../records/list-status-text'
import { type Room, useChangeRoomStatus } from '../records/rooms'
import { useRoomWakeups } from '../records/wakeups'
import { WakeupStatusBadge } from '../tile-popovers/wakeup-status-badge'
import styles from './room-dialog.module.css'
import { getRoomStatusAppearance, ROOM_STATUSES } from './room-status'

interface RoomDialogProps {
  hotel: CurrentHotel
  room: Room
  isOpen: boolean
  onClose: () => void
}

export function RoomDialog({ hotel, room, isOpen, onClose }: RoomDialogProps) {
  const { t } = useTranslation()
  const change = useChangeRoomStatus(hotel)
  const { label, colorPalette } = getRoomStatusAppearance(t, room.status)
  return (
    <Modal
      open={isOpen}
      size="md"
      maxWidth="42rem"
      title={t('hotels.dashboard.roomDetail.title', { room: room.number || t('hotels.common.placeholder') })}
      onClose={onClose}
    >
      <div className={styles.content}>
        <p className={styles.facts}>
          <span>{room.name}</span>
          {/* A colleague may change the status while the dialog is open. */}
          <span role="status">
            <StatusBadge status={label} config={{ [label]: { label, colorPalette } }} />
          </span>
        </p>
        <section className={styles.box} aria-label={t('hotels.dashboard.roomDetail.changeStatus')}>
          <h3>{t('hotels.dashboard.roomDetail.changeStatus')}</h3>
          <StatusButtons
            current={room.status}
            isDisabled={change.isPending || !hotel.permissions.canEditQueues}
            onChange={status => change.mutate({ room, status }, { onSuccess: onClose })}
          />
          <p className={styles.note}>{t('hotels.dashboard.roomDetail.cleanOrInspectedWarning')}</p>
        </section>
        <ScheduledWakeups {...{ hotel, room }} />
      </div>
    </Modal>
  )
}

interface StatusButtonsProps {
  current: number
  isDisabled: boolean
  onChange: (status: RoomStatus) => void
}

function StatusButtons({ current, isDisabled, onChange }: StatusButtonsProps) {
  const { t } = useTranslation()
  return (
    <div className={styles.statuses}>
      {ROOM_STATUSES.map(status => {
        const { label, colorPalette } = getRoomStatusAppearance(t, status)
        const isCurrent = status === current
        return (
          <button
            key={status}
            type="button"
            className={styles.status}
            data-color-palette={colorPalette}
            aria-pressed={isCurrent}
            aria-disabled={isDisabled}
            onClick={() => isDisabled || isCurrent || onChange(status)}
          >
            {isCurrent && <Check size={14} aria-hidden />}
            {label}
          </button>
        )
      })}
    </div>
  )
}

function ScheduledWakeups({ hotel, room }: Pick<RoomDialogProps, 'hotel' | 'room'>) {
  const { t, i18n } = useTranslation()
  const wakeups = useRoomWakeups(hotel, room)
  const emptyText = useListStatusText(wakeups, {
    loading: t('hotels.dashboard.wakeupPopover.loading'),
    none: t('hotels.dashboard.wakeupPopover.none'),
  })
  const title = t('hotels.dashboard.roomDetail.scheduledWakeups', 'Scheduled Wake-Up Calls')
  return (
    <section className={styles.box} aria-label={title}>
      <h3>{title}</h3>
      {emptyText ? (
        <p role="status" className={styles.note}>
          {emptyText}
        </p>
      ) : (
        <ul className={styles.wakeups}>
          {wakeups.data?.map(({ id, at, status }) => (
            <li key={id}>
              {at
                ? formatDateTimeInTimeZone(at, i18n.language, hotel.timeZone)
                : t('hotels.common.placeholder')}
              <WakeupStatusBadge status={status} />
            </li>
          ))}
        </ul>
      )}
    </section>
  )
}
