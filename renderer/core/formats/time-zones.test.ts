/*
 * Checks the conversion of stored time zones to IANA ids and to phone zone names.
 */
import { expect, it } from 'vitest'
import { toIanaTimeZone, toPhoneTimeZoneName } from './time-zones'

it.each([
  ['Greenwich Mean Time (UK)', 'Europe/London'],
  ['America/Vancouver', 'America/Vancouver'],
  ['Somewhere (East)', undefined],
  ['', undefined],
])('converts "%s" to %s', (stored, zone) => {
  expect(toIanaTimeZone(stored)).toBe(zone)
})

// Regina keeps UTC-6 all year, so it is 60 minutes away from both Central and Mountain Time in
// total. The first option with the smallest difference wins, which is Central.
it.each([
  ['America/New_York', 'Eastern Time (US & Canada)'],
  ['US/East-Indiana', 'Indiana (East)'],
  ['America/Vancouver', 'America/Vancouver'],
  [' Arizona ', 'Arizona'],
  ['America/Toronto', 'Eastern Time (US & Canada)'],
  ['America/St_Johns', 'Atlantic Time (Canada)'],
  ['America/Regina', 'Central Time (US & Canada)'],
  ['America/Whitehorse', 'Arizona'],
  ['Somewhere (East)', 'Mountain Time (US & Canada)'],
  [undefined, 'Mountain Time (US & Canada)'],
])('converts "%s" to the zone name "%s"', (stored, name) => {
  expect(toPhoneTimeZoneName(stored)).toBe(name)
})
