import { expect, it } from 'vitest'
import { toIanaTimeZone } from './time-zones'

it.each([
  ['Greenwich Mean Time (UK)', 'Europe/London'],
  ['America/Vancouver', 'America/Vancouver'],
  ['Somewhere (East)', undefined],
  ['', undefined],
])('knows "%s" as %s', (stored, zone) => {
  expect(toIanaTimeZone(stored)).toBe(zone)
})
