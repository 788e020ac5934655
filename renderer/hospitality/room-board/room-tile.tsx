/*
 * Draws one room as a list item: a button for opening the room, its number and status, its name,
 * and two small buttons for wake-ups and voicemails. The status decides both the label and the
 * palette of the tile. Resting the pointer or the focus on the tile loads the latest voicemails
 * into the shared query cache.
 */
import { memo, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { queryClient } from '@/core/cache/query-client'
import type { CurrentHotel } from '../records/hotel'
import { latestVoicemailsOfRoomQuery } from '../records/room-voicemails'
import type { Room } from '../records/rooms'
import type { WakeupTone } from '../records/wakeups'
import { VoicemailsButton } from '../tile-popovers/voicemails-button'
import { WakeupsButton } from '../tile-popovers/wakeups-button'
import { getRoomStatusAppearance } from './room-status'
import styles from './room-tile.module.css'
import { usePrefetchOnHover } from './use-prefetch-on-hover'

interface RoomTileProps {
  hotel: CurrentHotel
  room: Room
  wakeupTone: WakeupTone
  /**
   * `memo` compares props by identity, so pass the same function on each render. A new one would
   * make every tile render again.
   */
  onOpen: (room: Room) => void
}

/** Memoized, since a hotel may have hundreds of rooms, and a poll usually changes only a few. */
export const RoomTile = memo(function RoomTile({ hotel, room, wakeupTone, onOpen }: RoomTileProps) {
  const { t } = useTranslation()
  // Keeps the element ids unique among the tiles. The opening button has no content, so it is
  // described by the name and status elsewhere in the tile.
  const id = useId()
  const { label, colorPalette } = getRoomStatusAppearance(t, room.status)
  const number = room.number || t('hotels.common.placeholder')
  // With a count of 0 the callback stops at `false` and requests nothing.
  const prefetchHandlers = usePrefetchOnHover(
    () => room.voicemailCount > 0 && queryClient.prefetchQuery(latestVoicemailsOfRoomQuery(hotel, room)),
  )
  return (
    <li className={styles.tile} data-color-palette={colorPalette} {...prefetchHandlers}>
      <button
        type="button"
        className={styles.open}
        title={room.name}
        aria-label={t('hotels.dashboard.roomTile.openAria', { room: number })}
        aria-describedby={`${id}name ${id}status`}
        onClick={() => onOpen(room)}
      />
      <div className={styles.line}>
        <strong>{number}</strong>
        <span id={`${id}status`} className={styles.status}>
          {label}
        </span>
      </div>
      <div className={styles.line}>
        <span id={`${id}name`} className={styles.name}>
          {room.name}
        </span>
        <span className={styles.buttons}>
          <WakeupsButton {...{ hotel, room }} tone={wakeupTone} />
          <VoicemailsButton {...{ hotel, room }} />
        </span>
      </div>
    </li>
  )
})
