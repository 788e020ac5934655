import type { TFunction } from 'i18next'
import { hotelToastAdapter } from '../hotel-toasts'
import { findInstant } from './wall-time'

interface ChosenTime {
  /** By the clocks of the hotel: 2027-03-28, 07:00. */
  day: string
  time: string
  timeZone: string
  /** The number of the room, where there are several. */
  room?: string
}

/** When the phone has to ring. At a time that never comes nobody would be woken: then whoever chose it is told. */
export function findWakeupInstant(t: TFunction, { day, time, timeZone, room }: ChosenTime): Date | undefined {
  const at = findInstant(day, time, timeZone)
  if (at && at.getTime() > Date.now()) return at
  const describe = at ? describePast : describeSkipped
  hotelToastAdapter.create({ type: 'warning', title: describe(t, room) })
  return undefined
}

function describePast(t: TFunction, room: string | undefined): string {
  return room === undefined
    ? t(
        'hotels.wakeupScheduler.pastTime',
        'That time has already passed. Please choose a different day or time.',
      )
    : t(
        'hotels.wakeupScheduler.pastTimeRoom',
        'Room {{room}}: that time has already passed. Please choose a different day or time.',
        { room },
      )
}

function describeSkipped(t: TFunction, room: string | undefined): string {
  return room === undefined
    ? t(
        'hotels.wakeupScheduler.invalidTime',
        'That time does not exist on the selected date (DST transition). Please choose a different time.',
      )
    : t(
        'hotels.wakeupScheduler.invalidTimeRoom',
        'Room {{room}}: that time does not exist on the selected date (DST transition). Please choose a different time.',
        { room },
      )
}
