import { AlarmClockPlus, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { formatDateTimeInTimeZone } from '../clock/moments'
import type { CurrentHotel } from '../records/hotel'
import { useListStatusText } from '../records/list-status-text'
import type { Room } from '../records/rooms'
import {
  type RoomWakeupCall,
  useCancelRoomWakeups,
  useCancelWakeup,
  useRoomWakeups,
  useScheduleWakeup,
} from '../records/wakeups'
import { RoomPopoverHeader } from './popover-header'
import { RoomPopoverTable } from './popover-table'
import styles from './popover-table.module.css'
import { WakeupForm } from './wakeup-form'
import { WakeupStatusBadge } from './wakeup-status-badge'

/** Shows the wake-up calls of a room, and schedules new ones. */
export function WakeupsPopover({ hotel, room }: { hotel: CurrentHotel; room: Room }) {
  const { t } = useTranslation()
  const { canDeleteQueues, canEditQueues } = hotel.permissions
  const mayCancel = canDeleteQueues || canEditQueues
  const wakeups = useRoomWakeups(hotel, room)
  const emptyText = useListStatusText(wakeups, {
    loading: t('hotels.dashboard.wakeupPopover.loading'),
    none: t('hotels.dashboard.wakeupPopover.none'),
  })
  const scheduling = useScheduleWakeup(hotel)
  const canceling = useCancelWakeup(hotel)
  const clearing = useCancelRoomWakeups(hotel)
  return (
    <>
      <RoomPopoverHeader
        icon={AlarmClockPlus}
        title={t('hotels.dashboard.wakeupPopover.title')}
        room={room.number}
        clearLabel={t('hotels.dashboard.wakeupPopover.clearAll')}
        isClearing={clearing.isPending}
        onClear={mayCancel && wakeups.data?.length ? () => clearing.mutate(room) : undefined}
      />
      <WakeupForm
        {...{ hotel, room, scheduling }}
        isBusy={scheduling.isPending || canceling.isPending || clearing.isPending}
      />
      <RoomPopoverTable
        emptyText={emptyText}
        headers={
          <>
            <th scope="col">{t('hotels.dashboard.wakeupPopover.schedule')}</th>
            <th scope="col">{t('hotels.wakeupScheduler.status')}</th>
            {mayCancel && <td />}
          </>
        }
      >
        {wakeups.data?.map(wakeup => (
          <WakeupRow
            key={wakeup.id}
            {...{ wakeup }}
            timeZone={hotel.timeZone}
            isCanceling={canceling.isPending && canceling.variables.id === wakeup.id}
            isDisabled={clearing.isPending}
            onCancel={mayCancel ? () => canceling.mutate(wakeup) : undefined}
          />
        ))}
      </RoomPopoverTable>
    </>
  )
}

interface WakeupRowProps {
  wakeup: RoomWakeupCall
  timeZone: string
  isCanceling: boolean
  isDisabled: boolean
  onCancel: (() => void) | undefined
}

function WakeupRow({ wakeup, timeZone, isCanceling, isDisabled, onCancel }: WakeupRowProps) {
  const { t, i18n } = useTranslation()
  const time = wakeup.at && formatDateTimeInTimeZone(wakeup.at, i18n.language, timeZone)
  return (
    <tr>
      <td>{time || t('hotels.common.placeholder')}</td>
      <td>
        <WakeupStatusBadge status={wakeup.status} />
      </td>
      {onCancel && (
        <td>
          <VantriButton
            variant={ButtonVariant.Destructive_100}
            size="sm"
            className={styles.remove}
            leftIcon={X}
            aria-label={
              time
                ? t('hotels.dashboard.wakeupPopover.cancelAriaWithTime', { time })
                : t('hotels.dashboard.wakeupPopover.cancelAria')
            }
            isLoading={isCanceling}
            disabled={isDisabled}
            onClick={onCancel}
          />
        </td>
      )}
    </tr>
  )
}
