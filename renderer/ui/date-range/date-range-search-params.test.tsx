/*
 * Tests how a date range is written to the URL and read back, first with the plain functions and
 * then with the hook in a `MemoryRouter`. The clock stands at 15:00 on 8 May 2024, local time, so
 * that presets such as `today` give known dates.
 */
import { CalendarDate, CalendarDateTime } from '@internationalized/date'
import { act, renderHook } from '@testing-library/react'
import { MemoryRouter, useLocation, useNavigate, useNavigationType } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { DATE_RANGE_PRESETS, type DateTimeRange } from './date-range-presets'
import {
  getParamsWithDateRange,
  readDateRangeParams,
  useDateRangeSearchParams,
} from './date-range-search-params'

const at = (hours: number, minutes = 0) => new CalendarDateTime(2024, 5, 8, hours, minutes)
const NIGHT = new CalendarDateTime(2024, 5, 8, 23, 59, 59, 999)
const TODAY = new CalendarDate(2024, 5, 8)
/**
 * `Date` counts months from 0, so 4 is May here, while `CalendarDateTime` above counts from 1.
 */
const toTime = (hours: number) => new Date(2024, 4, 8, hours).getTime()

beforeEach(() => {
  // Only `Date` is faked. Timers stay real, so asynchronous navigation isn't held up.
  vi.useFakeTimers({ toFake: ['Date'], now: toTime(15) })
})
afterEach(() => {
  vi.useRealTimers()
})

function open(search: string) {
  const { result } = renderHook(
    () => ({
      state: useDateRangeSearchParams(),
      location: useLocation(),
      navigate: useNavigate(),
      navigation: useNavigationType(),
    }),
    {
      wrapper: ({ children }) => <MemoryRouter initialEntries={[`/calls${search}`]}>{children}</MemoryRouter>,
    },
  )
  // These are functions because `result.current` is replaced with each render. A value read once
  // would be outdated after `set` or `navigateTo`.
  return {
    range: () => result.current.state[0],
    location: () => result.current.location,
    navigation: () => result.current.navigation,
    set: (range: DateTimeRange) => act(() => result.current.state[1](range)),
    navigateTo: (address: string) => act(async () => result.current.navigate(address)),
  }
}

it.each<[string, DateTimeRange, string]>([
  ['a preset', { after: at(0), before: NIGHT }, 'date_range=today'],
  ['a range of a few hours', { after: at(9), before: at(17) }, `aftr=${toTime(9)}&bfr=${toTime(17)}`],
  ['a range without an end', { after: at(9) }, `aftr=${toTime(9)}`],
  ['a range without a beginning', { before: at(17) }, `bfr=${toTime(17)}`],
])('writes and reads %s', (_case, range, expected) => {
  // The old preset and the old start must both disappear, while the unrelated `srch` stays.
  const params = getParamsWithDateRange(new URLSearchParams('srch=ann&date_range=yesterday&aftr=1'), range)
  expect(params.toString()).toBe(`srch=ann&${expected}`)
  expect(readDateRangeParams(params)).toEqual(range)
})

it.each([
  ['', undefined],
  ['date_range=last_7_days&aftr=5&bfr=6', DATE_RANGE_PRESETS.last7Days(TODAY)],
  ['date_range=constructor', undefined],
  ['aftr=soon&bfr=', undefined],
  [`aftr=${toTime(9)}&bfr=${toTime(0)}`, { after: at(9), before: NIGHT }],
])('reads %o', (search, range) => {
  // A preset name wins over timestamps. 'constructor' finds nothing, as only the own entries of
  // the name table are searched. An end at 00:00 is read as the end of that day, which is why the
  // last range isn't reversed.
  expect(readDateRangeParams(new URLSearchParams(search))).toEqual(range)
})

it('keeps the range if the URL has an unknown one, and removes a cleared range from the URL', async () => {
  const page = open('?date_range=yesterday')
  // The unknown name is read as undefined, so the hook falls back to the range it had.
  await page.navigateTo('/calls?date_range=someday')
  expect(page.range()).toEqual(DATE_RANGE_PRESETS.yesterday(TODAY))
  // The cleared range is kept as an empty object, which differs from undefined, the state before
  // there was a range.
  page.set({})
  expect([page.range(), page.location().search]).toEqual([{}, ''])
})

it('adds a history entry only if the URL had another range before', () => {
  const page = open('')
  page.set(DATE_RANGE_PRESETS.today())
  expect(page.navigation()).toBe('REPLACE')
  const { key } = page.location()
  page.set(DATE_RANGE_PRESETS.today())
  // The router gives a new key to each navigation, so the same key means that setting an equal
  // range didn't navigate.
  expect(page.location().key).toBe(key)
  page.set(DATE_RANGE_PRESETS.yesterday())
  // The URL already had 'today', so this change is pushed and the back button returns to it.
  expect(page.navigation()).toBe('PUSH')
})
