/*
 * Checks day labels, times, amounts and list options against a fixed clock. Importing `all-texts`
 * adds the English texts that the labels come from. The tests share the language of `appI18n`, so
 * those that need another one switch it first, and the cleanup sets it back to English.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import './all-texts'
import { appI18n } from './app-i18n'
import { dateFormatter } from './date-label'
import { getSnippetScopeOptions, getThreadListOptions, ThreadListFilter } from './list-options'
import { formatTimeOfDay } from './moments'

// This date is a Wednesday.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 0, 14, 9) }))
afterEach(async () => {
  vi.useRealTimers()
  await appI18n.changeLanguage('en')
})

// With Wednesday the 14th as today, the American week runs from Sunday the 11th to the 17th. The
// 11th therefore gets its weekday, and the 10th a full date.
it.each([
  ['en', new Date(2026, 0, 14, 0, 1), 'Today'],
  ['en', new Date(2026, 0, 13, 23, 59), 'Yesterday'],
  ['en', new Date(2026, 0, 11).toISOString(), 'Sunday'],
  // In Britain, the week starts on Monday.
  ['en-GB', new Date(2026, 0, 11), '11/01/2026'],
  ['en', new Date(2026, 0, 10), '1/10/2026'],
])('formats a day in %s: %s', async (language, date, label) => {
  await appI18n.changeLanguage(language)
  expect(dateFormatter(date)).toBe(label)
})

it('formats Nepali times and amounts with Latin digits', async () => {
  await appI18n.changeLanguage('ne')
  // A date and time without an offset is read as local time, so 14:05 is right in every time zone.
  expect(formatTimeOfDay('2026-01-14T14:05')).toBe('14:05')
  expect(appI18n.t('global.currency.default', { value: 12 })).toMatch(/12\.00/)
})

it('returns an empty text without a date, and reports an invalid one', () => {
  expect([dateFormatter(null), dateFormatter(undefined)]).toEqual(['', ''])
  // The empty mock also keeps the expected error out of the test output.
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(dateFormatter('soon')).toBe('Invalid Date')
  expect(error).toHaveBeenCalledWith('dateFormatter: Invalid date string provided')
})

it('returns the options of the message lists', () => {
  const options = [...getThreadListOptions(), ...getSnippetScopeOptions()]
  expect(options.map(option => option.label)).toEqual(['Recent', 'Unread', 'PBX', 'Personal'])
  expect(options.filter(option => option.isDefault).map(option => option.value)).toEqual([
    ThreadListFilter.RECENT,
    'pbx',
  ])
})
