/*
 * Checks three things: how hotel wall times become UTC instants, when a chosen wake-up time is
 * refused with a warning, and what the day and time dropdowns offer. The conversion is tested
 * alone first, then through the function that also compares the result with the current time.
 * Labels are built in English and warnings come from the app's own translations, so changed texts
 * can fail these tests.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { appI18n } from '@/core/texts/app-i18n'
import { hotelToastAdapter } from '../hotel-toasts'
import { getDayOptions, getTimeOptions, searchTimeOptions } from './time-options'
import { getWakeupInstantOrShowWarning } from './wakeup-instant'
import { convertToInstant } from './wall-time'

// Runs even when an assertion throws, so the fixed clock of the wake-up test can't leak into the
// tests after it.
afterEach(() => {
  vi.useRealTimers()
})

// New York is at UTC-4 on March 9, so 07:00 becomes 11:00Z. On November 1, 01:30 happens at 05:30Z
// and again at 06:30Z, and the earlier one is expected.
it.each([
  ['2026-03-09', '07:00', 'America/New_York', '2026-03-09T11:00:00.000Z'],
  // This time is skipped when daylight saving time starts.
  ['2026-03-08', '02:30', 'America/New_York', undefined],
  ['2027-03-28', '01:30', 'Europe/London', undefined],
  // This time occurs twice when daylight saving time ends.
  ['2026-11-01', '01:30', 'America/New_York', '2026-11-01T05:30:00.000Z'],
  ['2027-10-31', '01:30', 'Europe/London', '2027-10-31T00:30:00.000Z'],
])('converts %s %s in %s to UTC', (date, time, timeZone, instant) => {
  expect(convertToInstant(date, time, timeZone)?.toISOString()).toBe(instant)
})

it.each([
  ['06:50', undefined, /^That time has already passed/],
  ['06:50', '101', /^Room 101: that time has already passed/],
  ['07:10', '101', undefined],
])('schedules no wake-up call at %s if it is already 7:00, and shows a warning', (time, room, warning) => {
  // London is an hour ahead of UTC in July, so this is 7:00 at the hotel: 06:50 (05:50Z) has
  // passed, while 07:10 (06:10Z) is still to come.
  vi.useFakeTimers({ now: new Date('2027-07-01T06:00:00Z') })
  const createToast = vi.spyOn(hotelToastAdapter, 'create').mockReturnValue('id')
  // Without a room the key is left out altogether, which selects the warning that names no room.
  const selected = { day: '2027-07-01', time, timeZone: 'Europe/London', ...(room && { room }) }
  const at = getWakeupInstantOrShowWarning(appI18n.t, selected)
  expect(at?.toISOString()).toBe(warning ? undefined : '2027-07-01T06:10:00.000Z')
  // Comparing the whole call list also proves that a valid time shows no toast and a past one
  // shows exactly one.
  expect(createToast.mock.calls).toEqual(
    warning ? [[{ type: 'warning', title: expect.stringMatching(warning) }]] : [],
  )
  createToast.mockRestore()
})

// With steps of 10 minutes a day has 144 times, and an hour without AM or PM matches 6 in each
// half of the day. "730" is read as 7 and 30, because "73" would leave a single digit over. "0 am"
// has the form of a time but fits no hour, so the label search finds the 72 morning labels, which
// all end in "0 AM".
it.each([
  ['', 144, '00:00'],
  ['7', 12, '07:00'],
  ['7p', 6, '19:00'],
  [' 7:30 PM ', 1, '19:30'],
  ['730', 2, '07:30'],
  ['12a', 6, '00:00'],
  // These are no valid times, but parts of labels.
  ['7:3', 2, '07:30'],
  ['0 am', 72, '00:00'],
  ['13', 0, undefined],
])('finds the times that match %j', (typed, count, first) => {
  const found = searchTimeOptions(typed, getTimeOptions('en'))
  expect([found.length, found[0]?.value]).toEqual([count, first])
})

// Only the first two days have names of their own; from the third on, the label falls back to the
// weekday.
it('lists a week that continues into the next month', () => {
  const days = getDayOptions('2027-02-26', 'en', ['Today', 'Tomorrow'])
  expect(days).toHaveLength(7)
  expect(days.slice(0, 4)).toEqual([
    { value: '2027-02-26', label: 'Today Feb 26' },
    { value: '2027-02-27', label: 'Tomorrow Feb 27' },
    { value: '2027-02-28', label: 'Sun Feb 28' },
    { value: '2027-03-01', label: 'Mon Mar 1' },
  ])
})
