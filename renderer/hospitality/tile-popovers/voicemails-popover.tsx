import { useQuery } from '@tanstack/react-query'
import { Voicemail } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { CurrentHotel } from '../records/hotel'
import { useListStatusText } from '../records/list-status-text'
import { isUnread, latestVoicemailsOfRoomQuery, useClearVoicemails } from '../records/room-voicemails'
import type { Room } from '../records/rooms'
import { formatVoicemailTime } from './format-voicemail-time'
import { RoomPopoverHeader } from './popover-header'
import { RoomPopoverTable } from './popover-table'
import styles from './popover-table.module.css'

/** Shows the latest voicemails of a room. */
export function VoicemailsPopover({ hotel, room }: { hotel: CurrentHotel; room: Room }) {
  const { t } = useTranslation()
  const voicemails = useQuery(latestVoicemailsOfRoomQuery(hotel, room))
  const emptyText = useListStatusText(voicemails, {
    loading: t('hotels.dashboard.voicemailPopover.loading'),
    none: t('hotels.dashboard.voicemailPopover.none'),
  })
  const clearing = useClearVoicemails(hotel)
  const mayClear = hotel.permissions.canEditQueues
  return (
    <>
      <RoomPopoverHeader
        icon={Voicemail}
        title={t('hotels.dashboard.voicemailPopover.title')}
        room={room.number}
        clearLabel={t('hotels.dashboard.voicemailPopover.clearAll')}
        isClearing={clearing.isPending}
        onClear={mayClear && voicemails.data?.length ? () => clearing.mutate(room) : undefined}
      />
      <RoomPopoverTable
        emptyText={emptyText}
        headers={
          <>
            <th scope="col">{t('hotels.dashboard.voicemailPopover.status')}</th>
            <th scope="col">{t('hotels.dashboard.voicemailPopover.received')}</th>
            <th scope="col">{t('hotels.dashboard.voicemailPopover.from')}</th>
          </>
        }
      >
        {voicemails.data?.map(voicemail => (
          <tr key={voicemail.id}>
            <td>{t(`hotels.dashboard.voicemailPopover.${isUnread(voicemail) ? 'new' : 'read'}`)}</td>
            <td>{formatVoicemailTime(voicemail) ?? t('hotels.common.placeholder')}</td>
            <td className={styles.truncated}>
              {voicemail.from_phone_number?.phone_number ||
                voicemail.caller_id_number ||
                t('hotels.common.placeholder')}
            </td>
          </tr>
        ))}
      </RoomPopoverTable>
    </>
  )
}
