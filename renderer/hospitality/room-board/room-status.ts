// Labels and colors of the room statuses.
import type { TFunction } from 'i18next'
import { RoomStatus } from '@/core/service/hotels'

/** The statuses in the order of their buttons. */
export const ROOM_STATUSES = [RoomStatus.Dirty, RoomStatus.Clean, RoomStatus.Occupied, RoomStatus.Inspected]

const APPEARANCES = {
  [RoomStatus.Dirty]: { name: 'dirty', colorPalette: 'red' },
  [RoomStatus.Clean]: { name: 'clean', colorPalette: 'orange' },
  [RoomStatus.Occupied]: { name: 'occupied', colorPalette: 'blue' },
  [RoomStatus.Inspected]: { name: 'inspected', colorPalette: 'green' },
} as const

export function isRoomStatus(status: number): status is RoomStatus {
  return ROOM_STATUSES.some(known => known === status)
}

/** Returns the label and color of a status. Unknown statuses are shown as dirty, so that the staff check the room. */
export function getRoomStatusAppearance(t: TFunction, status: number) {
  const known = isRoomStatus(status) ? status : RoomStatus.Dirty
  const { name, colorPalette } = APPEARANCES[known]
  return { label: t(`hotels.dashboard.roomStatusActions.${name}`), colorPalette }
}
