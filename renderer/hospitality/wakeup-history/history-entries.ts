// The rows of the wake-up history, with their sorting and filters.
import { parseDate } from '@internationalized/date'
import { toIanaTimeZone } from '@/core/formats/time-zones'
import type { ExtensionLine } from '@/core/service/extensions'
import type { WakeupCall } from '@/core/service/hotels'
import { createLineFinderByUuid } from '../records/rooms'
import { getWakeupCallIsoTime, getWakeupStatus } from '../records/wakeups'

export interface WakeupHistoryEntry {
  id: string
  room: string
  name: string
  attempts: number
  /** The time of the call in ISO 8601, or the text from the service if it is no valid date. */
  at: string
  /** The time zone of the room's line, or else of the hotel. */
  timeZone: string
  createdAt: string
  status: string
  /** 1 for a call that was scheduled from a phone, 2 for one from the web pages, 0 if unknown. */
  origination: number
  /** Sort values of the columns that aren't sorted as text. */
  ranks: Record<Exclude<SortField, 'room_number' | 'room_name'>, number>
}

/** The names of the columns in the sort order that the page's URL contains. */
const SORT_FIELDS = [
  'room_number',
  'room_name',
  'attempt_count',
  'wuc_timestamp',
  'activation_timestamp',
  'display_status',
  'origination',
] as const
type SortField = (typeof SORT_FIELDS)[number]

const LATEST_FIRST = '-wuc_timestamp'
const STATUSES = ['scheduled', 'tried', 'cleared', 'canceled']

/** The periods, with the number of days since their start. `all` has none. */
export const WAKEUP_HISTORY_PERIODS = [
  ['today', 0],
  ['yesterday', 1],
  ['1week', 7],
  ['2weeks', 14],
  ['3weeks', 21],
  ['4weeks', 28],
  ['all', undefined],
] as const
export type WakeupHistoryPeriod = (typeof WAKEUP_HISTORY_PERIODS)[number][0]

export function toWakeupHistoryEntries(
  calls: readonly WakeupCall[],
  lines: readonly ExtensionLine[] | undefined,
  hotelTimeZone: string,
): WakeupHistoryEntry[] {
  const findLine = createLineFinderByUuid(lines)
  return calls.map((call): WakeupHistoryEntry => {
    const line = findLine(call.extension_uuid)
    const instant = getWakeupCallIsoTime(call)
    const status = getWakeupStatus(call)
    const activated = call.activation_timestamp
    const rank = STATUSES.indexOf(status)
    return {
      id: call.uuid,
      room: call.room_number || line?.number || '',
      name: call.room_name || line?.name || '',
      attempts: call.attempt_count ?? 0,
      at: Number.isNaN(Date.parse(instant)) ? (call.wakeup_timestamp?.iso_8601_local ?? instant) : instant,
      timeZone: toIanaTimeZone(line?.voicemail_time_zone || hotelTimeZone) ?? hotelTimeZone,
      createdAt: call.created_at ?? '',
      status,
      origination: call.origination ?? 0,
      ranks: {
        attempt_count: call.attempt_count ?? Number.NEGATIVE_INFINITY,
        wuc_timestamp: toTime(instant),
        activation_timestamp: toTime(activated?.iso_8601_utc || activated?.timestamp || call.created_at),
        display_status: rank < 0 ? STATUSES.length : rank,
        origination: call.origination ?? Number.NEGATIVE_INFINITY,
      },
    }
  })
}

/** Returns the time as a number for sorting. Invalid dates come first. */
function toTime(text: string | null | undefined): number {
  const time = Date.parse(text ?? '')
  return Number.isNaN(time) ? Number.NEGATIVE_INFINITY : time
}

/** Returns the sort order from the address, or the default if it is invalid. */
export function getValidOrdering(parameter: string | null): string {
  const field = parameter?.replace(/^-/, '')
  return SORT_FIELDS.some(known => known === field) && parameter ? parameter : LATEST_FIRST
}

export function sortWakeupHistoryEntries(
  rows: readonly WakeupHistoryEntry[],
  ordering: string,
  language: string,
): WakeupHistoryEntry[] {
  const field = SORT_FIELDS.find(known => known === ordering.replace(/^-/, '')) ?? 'wuc_timestamp'
  const sign = ordering.startsWith('-') ? -1 : 1
  const { compare } = new Intl.Collator(language, { numeric: true, sensitivity: 'base' })
  return rows.toSorted((one, other) => {
    if (field === 'room_number') return sign * compare(one.room, other.room)
    if (field === 'room_name') return sign * compare(one.name, other.name)
    const [left, right] = [one.ranks[field], other.ranks[field]]
    return left === right ? 0 : sign * (left < right ? -1 : 1)
  })
}

/**
 * Filters the rows by calendar days in the hotel's time zone. "Yesterday" is a single day, and all other periods
 * include today.
 */
export function filterWakeupHistoryByPeriod(
  rows: readonly WakeupHistoryEntry[],
  period: WakeupHistoryPeriod,
  today: string,
  timeZone: string,
): readonly WakeupHistoryEntry[] {
  const days = WAKEUP_HISTORY_PERIODS.find(([name]) => name === period)?.[1]
  if (days === undefined) return rows
  const now = parseDate(today)
  const start = now.subtract({ days }).toDate(timeZone).getTime()
  const end = now
    .add({ days: period === 'yesterday' ? 0 : 1 })
    .toDate(timeZone)
    .getTime()
  return rows.filter(({ ranks: { wuc_timestamp: at } }) => at >= start && at < end)
}
