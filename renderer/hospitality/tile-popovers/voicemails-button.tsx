import { Voicemail } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { CurrentHotel } from '../records/hotel'
import type { Room } from '../records/rooms'
import { RoomTileButtonWithPopover } from './tile-popover'
import { VoicemailsPopover } from './voicemails-popover'

const MAX_SHOWN_COUNT = 9

/** A button with the number of voicemails of a room, which opens the list. */
export function VoicemailsButton({ hotel, room }: { hotel: CurrentHotel; room: Room }) {
  const { t } = useTranslation()
  const { voicemailCount: count } = room
  const appearance = count > 0 && {
    name: t('hotels.dashboard.voicemailPopover.manageAriaWithCount', { count }),
    colorPalette: 'orange' as const,
    badge: count > MAX_SHOWN_COUNT ? `${MAX_SHOWN_COUNT}+` : String(count),
  }
  return (
    <RoomTileButtonWithPopover
      icon={Voicemail}
      name={t('hotels.dashboard.voicemailPopover.manageAria')}
      {...appearance}
      room={room.number}
      title={t('hotels.dashboard.voicemailPopover.title')}
    >
      <VoicemailsPopover {...{ hotel, room }} />
    </RoomTileButtonWithPopover>
  )
}
