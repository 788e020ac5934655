/*
 * Checks the Nepali names with simulated browser output and with the real `Intl`, then the reuse
 * of formatters. The cache lives as long as the module, so tests that share a language and options
 * also share a formatter.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { createDateFormatter } from './date-formatter'

/**
 * Months count from 0, so this is Wednesday, December 30, in local time.
 */
const MOMENT = new Date(2026, 11, 30, 14, 5)

// Without this, the simulated parts would also reach the next test, which needs the real ones.
afterEach(() => void vi.restoreAllMocks())

it('adds Nepali month and weekday names that the browser lacks', () => {
  const formatToParts = vi.spyOn(Intl.DateTimeFormat.prototype, 'formatToParts')
  // The simulated parts ignore the options. The two results below differ only because `weekday:
  // 'short'` leaves out the ending of the weekday.
  formatToParts.mockReturnValue([
    { type: 'year', value: '2026' },
    { type: 'literal', value: ' ' },
    { type: 'month', value: 'M12' },
    { type: 'literal', value: ' ' },
    { type: 'day', value: '30' },
    { type: 'literal', value: ', ' },
    { type: 'weekday', value: 'Wed' },
  ])
  expect(createDateFormatter('ne-NP', { dateStyle: 'full' }).format(MOMENT)).toBe('2026 डिसेम्बर 30, बुधबार')
  expect(createDateFormatter('ne', { weekday: 'short' }).format(MOMENT)).toBe('2026 डिसेम्बर 30, बुध')
  // The browser may fall back to English names. They are looked up by their first three letters,
  // so "Wednesday" is found as "Wed".
  formatToParts.mockReturnValue([
    { type: 'month', value: 'Dec' },
    { type: 'literal', value: ' ' },
    { type: 'weekday', value: 'Wednesday' },
  ])
  expect(createDateFormatter('ne', { weekday: 'long' }).format(MOMENT)).toBe('डिसेम्बर बुधबार')
})

it.each([
  ['ne', '2026 डिसेम्बर 30'],
  ['en-US', 'Dec 30, 2026'],
])('uses the names of the browser in %s', (language, date) => {
  expect(createDateFormatter(language, { dateStyle: 'medium' }).format(MOMENT)).toBe(date)
})

it('reuses the formatter for the same language and options only', () => {
  const formatter = createDateFormatter('en-US', { weekday: 'long' })
  expect(createDateFormatter('en-US', { weekday: 'long' })).toBe(formatter)
  expect(createDateFormatter('en-US', { weekday: 'long', timeZone: 'UTC' })).not.toBe(formatter)
  expect(createDateFormatter('es', { weekday: 'long' })).not.toBe(formatter)
})
