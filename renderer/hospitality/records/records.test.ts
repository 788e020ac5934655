/*
 * Checks how the hotel records are put together from the service's data: rooms joined with their
 * lines, wake-up calls assigned to rooms, paged lists fetched completely, and voicemails
 * classified as unread. The helpers for lines and rooms build matching pairs from one number, and
 * each test overrides only the fields it is about.
 */
import { expect, it } from 'vitest'
import type { ExtensionLine } from '@/core/service/extensions'
import type { HotelRoom } from '@/core/service/hotels'
import { fetchAllHotelListPages } from './fetch-all-hotel-list-pages'
import { isUnread } from './room-voicemails'
import { mergeRoomsWithLines } from './rooms'
import { createRoomWakeupCallsFinder, getWakeupTone, type RoomWakeupCall } from './wakeups'

/**
 * The UUID is in upper case here but in lower case in `room`, so the tests pass only if the two
 * are matched regardless of case.
 */
const line = (number: string): ExtensionLine => ({
  id: Number(number),
  extension_uuid: `LINE-${number}`,
  number,
  name: 'Double',
  hospitality: true,
})
const room = (number: string, rest: Partial<HotelRoom> = {}): HotelRoom => ({
  uuid: `room-${number}`,
  extension_uuid: `line-${number}`,
  status: 3,
  ...rest,
})

// "none" has no line, so that room ends up last with an empty number and a negative id, unlike the
// ids of these lines. The others are sorted as numbers; as text, "101" would come before "20".
// Room 20 also shows that `status_code` 1 takes precedence over `status` 3.
it('gives rooms the names of their lines, sorted by number', () => {
  const rooms = mergeRoomsWithLines(
    [room('none'), room('101'), room('20', { status_code: 1 }), room('3')],
    // One line has no UUID.
    [line('101'), { ...line('0'), extension_uuid: null }, line('20'), line('3')],
  )
  expect(rooms?.map(({ number }) => number)).toEqual(['3', '20', '101', ''])
  expect(rooms?.map(({ status }) => status)).toEqual([3, 1, 3, 3])
  expect(rooms?.at(-1)?.id).toBeLessThan(0)
})

// `null` means that the list isn't ready. A single room without its own name, here 102, holds back
// the whole list, including the complete room.
it('waits for the lines unless every room has its own name', () => {
  const complete = room('101', { id: 7, number: '101', name: 'Suite', hospitality: true, voicemail_count: 2 })
  expect(mergeRoomsWithLines([complete, room('102')], undefined)).toBeNull()
  expect(mergeRoomsWithLines([complete], undefined)).toMatchObject([
    { id: 7, name: 'Suite', voicemailCount: 2 },
  ])
})

it('finds the wake-up calls of a room by line, or by number without a line, and summarizes their status', () => {
  const wakeup = (id: string, rest: Partial<RoomWakeupCall>): RoomWakeupCall => ({
    id,
    lineUuid: '',
    roomNumber: '',
    at: `2027-03-01T0${id}:00:00Z`,
    status: 'cleared',
    ...rest,
  })
  // For room 101, call 3 matches by line and call 1 by number, despite the leading zero. Call 6
  // has the right number but belongs to another line, and call 2 is canceled, so both are left
  // out. The id is also the hour, so the expected order 1, 3 is by time. Room 102 has one
  // scheduled and one cleared call, which together give "tried"; room 103 has none and gets no
  // tone.
  const find = createRoomWakeupCallsFinder([
    wakeup('3', { lineUuid: 'LINE-101' }),
    wakeup('1', { roomNumber: '0101' }),
    wakeup('6', { lineUuid: 'another', roomNumber: '101' }),
    wakeup('2', { lineUuid: 'line-101', status: 'canceled' }),
    wakeup('4', { lineUuid: 'line-102', status: 'scheduled' }),
    wakeup('5', { lineUuid: 'line-102' }),
  ])
  const findInRoom = (number: string) => find({ lineUuid: `line-${number}`, number, name: '' })
  expect(findInRoom('101').map(({ id }) => id)).toEqual(['1', '3'])
  expect(['101', '102', '103'].map(number => getWakeupTone(findInRoom(number)))).toEqual([
    'cleared',
    'tried',
    undefined,
  ])
})

it('fetches all pages of a list, even if the service returns smaller pages', async () => {
  const all = Array.from({ length: 1234 }, (_, index) => ({ uuid: String(index) }))
  const requestedPages: number[][] = []
  // Stands in for a service that returns at most 500 entries, whatever the limit. The first
  // request asks for 1000 and gets 500, so the remaining ones must use 500 as their step; steps of
  // 1000 would miss entries 500 to 999.
  const fetched = await fetchAllHotelListPages(1000, async ({ limit, offset }) => {
    requestedPages.push([limit, offset])
    const results = all.slice(offset, offset + Math.min(limit, 500))
    const end = offset + results.length
    const next = end < all.length ? `/wakeup-calls?limit=500&offset=${end}` : null
    return { ok: true, status: 200, data: { count: all.length, next, previous: null, results } }
  })
  expect(fetched).toEqual(all)
  // The order is fixed although the last two pages are fetched in parallel, because each call
  // records its arguments before anything is awaited.
  expect(requestedPages).toEqual([
    [1000, 0],
    [500, 500],
    [500, 1000],
  ])
  // An empty first page has to end the fetching, as its size of 0 would never advance the offset.
  const none = { count: 0, next: null, previous: null, results: [] }
  expect(await fetchAllHotelListPages(1000, async () => ({ ok: true, status: 200, data: none }))).toEqual([])
})

// The rows show the precedence: `is_unread` decides if present, then `read_epoch`, where 0 means
// unread even with a `read_at`, and `read_at` only if both are absent.
it.each([
  [{ is_unread: false, read_epoch: 0 }, false],
  [{ read_epoch: 0, read_at: '2027-03-01T07:00:00Z' }, true],
  [{ read_at: null }, true],
  [{ read_at: '2027-03-01T07:00:00Z' }, false],
])('determines whether a voicemail is unread: %j', (fields, expected) => {
  expect(isUnread({ id: 1, ...fields })).toBe(expected)
})
