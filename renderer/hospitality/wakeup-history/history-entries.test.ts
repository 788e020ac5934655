import { expect, it } from 'vitest'
import type { ExtensionLine } from '@/core/service/extensions'
import type { WakeupCall } from '@/core/service/hotels'
import {
  filterWakeupHistoryByPeriod,
  getValidOrdering,
  sortWakeupHistoryEntries,
  toWakeupHistoryEntries,
  type WakeupHistoryPeriod,
} from './history-entries'

const LONDON = 'Europe/London'
const toRows = (...calls: WakeupCall[]) => toWakeupHistoryEntries(calls, undefined, LONDON)
const getIds = (rows: readonly { id: string }[]) => rows.map(({ id }) => id)

it('sorts each column by its meaning, and keeps the order of equal rows', () => {
  const rows = toRows(
    { uuid: 'a', room_number: '10', attempt_count: 2, display_status: 'canceled' },
    { uuid: 'b', room_number: '2', wuc_timestamp: '2027-03-01T07:00:00Z', display_status: 'unheard of' },
    { uuid: 'c', room_number: '1A', wuc_timestamp: '2027-03-01T06:00:00+00:00', attempt_count: 2 },
  )
  const sort = (ordering: string) => getIds(sortWakeupHistoryEntries(rows, ordering, 'en')).join('')
  expect(['room_number', '-room_number', 'attempt_count', '-attempt_count'].map(sort)).toEqual([
    'cba',
    'abc',
    'bac',
    'acb',
  ])
  expect(['-wuc_timestamp', 'display_status'].map(sort)).toEqual(['bca', 'cab'])
})

it.each([
  ['-room_number', '-room_number'],
  ['foo', '-wuc_timestamp'],
  ['-', '-wuc_timestamp'],
  ['--room_number', '-wuc_timestamp'],
  [null, '-wuc_timestamp'],
])('parses the sort order %j in the address as %s', (parameter, ordering) => {
  expect(getValidOrdering(parameter)).toBe(ordering)
})

it.each<[WakeupHistoryPeriod, string]>([
  ['today', 'b'],
  ['yesterday', 'a'],
  ['1week', 'ab'],
  ['all', 'abcd'],
])("filters the period %s in the hotel's time zone", (period, found) => {
  // Daylight saving time starts on the last Sunday of March, so this day has only 23 hours.
  const rows = toRows(
    { uuid: 'a', wuc_timestamp: '2027-03-28T22:59:00Z' },
    { uuid: 'b', wuc_timestamp: '2027-03-28T23:00:00Z' },
    { uuid: 'c', wuc_timestamp: '2027-03-29T23:00:00Z' },
    { uuid: 'd', wuc_timestamp: 'some time' },
  )
  expect(getIds(filterWakeupHistoryByPeriod(rows, period, '2027-03-29', LONDON)).join('')).toBe(found)
})

it("uses the time zone of the room's line", () => {
  const line: ExtensionLine = {
    id: 1,
    extension_uuid: 'LINE',
    number: '105',
    name: 'Suite',
    hospitality: true,
    voicemail_time_zone: 'Eastern Time (US & Canada)',
  }
  const [row] = toWakeupHistoryEntries([{ uuid: 'a', extension_uuid: 'line' }], [line], LONDON)
  expect(row).toMatchObject({ room: '105', name: 'Suite', timeZone: 'America/New_York', status: 'scheduled' })
})
