import { AlarmClock, AlarmClockCheck, AlarmClockPlus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { CurrentHotel } from '../records/hotel'
import type { Room } from '../records/rooms'
import type { WakeupTone } from '../records/wakeups'
import { RoomTileButtonWithPopover } from './tile-popover'
import { WakeupsPopover } from './wakeups-popover'

interface WakeupsButtonProps {
  hotel: CurrentHotel
  room: Room
  tone: WakeupTone
}

/** A button with the status of a room's wake-up calls, which opens the list. */
export function WakeupsButton({ hotel, room, tone }: WakeupsButtonProps) {
  const { t } = useTranslation()
  const appearances = {
    none: { icon: AlarmClockPlus, name: t('hotels.dashboard.wakeupPopover.manageAria') },
    tried: {
      icon: AlarmClock,
      name: t('hotels.dashboard.wakeupPopover.manageAriaPending'),
      colorPalette: 'orange',
    },
    cleared: {
      icon: AlarmClockCheck,
      name: t('hotels.dashboard.wakeupPopover.manageAriaCleared'),
      colorPalette: 'blue',
    },
  } as const
  return (
    <RoomTileButtonWithPopover
      {...appearances[tone ?? 'none']}
      room={room.number}
      title={t('hotels.dashboard.wakeupPopover.title')}
    >
      <WakeupsPopover {...{ hotel, room }} />
    </RoomTileButtonWithPopover>
  )
}
