import type { TFunction } from 'i18next'
import { createDateFormatter } from '@/core/formats/date-formatter'
import { getRoomStatusAppearance, isRoomStatus } from '../room-board/room-status'

/**
 * Formats the status of a line in the time zone of this computer: "1_2027-03-01 09:05:00" becomes "Clean (9:05 AM -
 * 3/01)".
 */
export function formatRoomStatusAndChangeTime(
  t: TFunction,
  language: string,
  statusAndTime: string | null | undefined,
): string {
  if (!statusAndTime) return t('hotels.common.notAvailable')
  const end = statusAndTime.indexOf('_')
  if (end < 0) return statusAndTime
  const code = statusAndTime.slice(0, end).trim()
  const isKnown = code !== '' && isRoomStatus(Number(code))
  const status = isKnown ? getRoomStatusAppearance(t, Number(code)).label : t('hotels.common.notAvailable')
  const since = parseServerTime(statusAndTime.slice(end + 1))
  if (!since) return status
  const time = createDateFormatter(language, { hour: 'numeric', minute: '2-digit' }).format(since)
  const date = createDateFormatter(language, { month: 'numeric', day: '2-digit' }).format(since)
  return t('hotels.settings.statusAtTime', { status, time, date })
}

/** Parses a date from the service. Dates without a time zone are in UTC. */
function parseServerTime(text: string): Date | undefined {
  const moment = text.trim().replace(/^([^T]*?) /, '$1T')
  const time = new Date(/(Z|[+-]\d\d:?\d\d)$/i.test(moment) ? moment : `${moment}Z`)
  return Number.isNaN(time.getTime()) ? undefined : time
}
