import type { TFunction } from 'i18next'
import { hotelToastAdapter } from '../hotel-toasts'
import { convertToInstant } from './wall-time'

interface SelectedTime {
  /** Date in the hotel's time zone, such as "2027-03-28". `time` is a time such as "07:00". */
  day: string
  time: string
  timeZone: string
  /** The room number for the warning, if there are several rooms. */
  room?: string
}

/**
 * Converts the selected time to a date. If the time has passed or is skipped by daylight saving time, shows a warning
 * and returns `undefined`.
 */
export function getWakeupInstantOrShowWarning(
  t: TFunction,
  { day, time, timeZone, room }: SelectedTime,
): Date | undefined {
  const at = convertToInstant(day, time, timeZone)
  if (at && at.getTime() > Date.now()) return at
  const formatWarning = at ? formatPastTimeWarning : formatSkippedTimeWarning
  hotelToastAdapter.create({ type: 'warning', title: formatWarning(t, room) })
  return undefined
}

function formatPastTimeWarning(t: TFunction, room: string | undefined): string {
  return room === undefined
    ? t('hotels.wakeupScheduler.pastTime')
    : t('hotels.wakeupScheduler.pastTimeRoom', { room })
}

function formatSkippedTimeWarning(t: TFunction, room: string | undefined): string {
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
