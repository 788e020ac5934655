import { type ReactNode, useCallback, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import type { CurrentHotel } from '../records/hotel'
import { type Room, useRooms } from '../records/rooms'
import { createRoomWakeupCallsFinder, getWakeupTone, useAllWakeupCalls } from '../records/wakeups'
import { ResetRoomsToDirtyButton } from './reset-rooms-to-dirty-button'
import styles from './room-board.module.css'
import { RoomDialog } from './room-dialog'
import { RoomTile } from './room-tile'

const PLACEHOLDER_TILES = Array.from({ length: 18 }, (_, index) => index)

/** Shows the current status of all rooms of the hotel. */
export function RoomBoard({ hotel }: { hotel: CurrentHotel }) {
  const { t } = useTranslation()
  const rooms = useRooms(hotel, { isLive: true })
  const [openedLineUuid, setOpenedLineUuid] = useState<string>()
  const openedRoom = rooms.lastKnown?.find(({ lineUuid }) => lineUuid === openedLineUuid)
  const [isOpen, setIsOpen] = useState(false)
  const open = useCallback(({ lineUuid }: Room) => {
    setOpenedLineUuid(lineUuid)
    setIsOpen(true)
  }, [])
  const placeholder = (
    <ul className={styles.grid} aria-busy aria-label={t('hotels.common.loading')}>
      {PLACEHOLDER_TILES.map(index => (
        <li key={index} className={styles.placeholder} />
      ))}
    </ul>
  )
  return (
    <section className={styles.board}>
      <header className={styles.header}>
        <h2>{t('hotels.dashboard.roomStatus')}</h2>
        {hotel.permissions.canThumbDownloadQueues && <ResetRoomsToDirtyButton hotel={hotel} />}
      </header>
      <QueryContent query={rooms} errorTitle={t('hotels.errors.loadRooms')} loading={placeholder}>
        {found =>
          found.length > 0 ? (
            <RoomTiles {...{ hotel, placeholder }} rooms={found} onOpen={open} />
          ) : (
            <EmptyState
              title={t('hotels.dashboard.noRoomsTitle')}
              description={t('hotels.dashboard.noRoomsDescription')}
            />
          )
        }
      </QueryContent>
      {/* The dialog stays open when a poll fails, although the tiles are then hidden. */}
      {openedRoom && (
        <RoomDialog
          key={openedRoom.lineUuid}
          {...{ hotel, isOpen }}
          room={openedRoom}
          onClose={() => setIsOpen(false)}
        />
      )}
    </section>
  )
}

interface RoomTilesProps {
  hotel: CurrentHotel
  rooms: Room[]
  /** Shown until the wake-up calls have loaded, if a room has any. */
  placeholder: ReactNode
  onOpen: (room: Room) => void
}

function RoomTiles({ hotel, rooms, placeholder, onOpen }: RoomTilesProps) {
  const { t } = useTranslation()
  const { data: wakeups, errorUpdateCount } = useAllWakeupCalls(hotel)
  const findWakeups = useMemo(() => createRoomWakeupCallsFinder(wakeups ?? []), [wakeups])
  if (!wakeups && errorUpdateCount === 0 && rooms.some(({ wakeupCount }) => wakeupCount > 0))
    return placeholder
  return (
    <ul className={styles.grid} aria-label={t('hotels.dashboard.roomStatus')}>
      {rooms.map(room => (
        <RoomTile
          key={room.lineUuid}
          {...{ hotel, room, onOpen }}
          wakeupTone={room.wakeupCount > 0 ? getWakeupTone(findWakeups(room)) : undefined}
        />
      ))}
    </ul>
  )
}
