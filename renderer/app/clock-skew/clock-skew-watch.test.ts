/*
 * Tests the clock watch with fake timers and a fake server whose clock lags by a set amount. Each
 * test changes that lag, the headers or the duration of a response, starts the watch, moves the
 * time forward and looks at the collected reports. The setup restores the defaults, a lag of three
 * minutes among them.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type ClockSkew, watchClockSkew } from './clock-skew-watch'

const MINUTE = 60_000

/** How far the server's clock is behind. */
let behindMs = 0
/** Additional headers of the server's responses. */
let headers: Record<string, string> = {}
let roundTripMs = 0

const fetchVersion = vi.fn(async () => {
  const date = new Date(Date.now() - behindMs).toUTCString()
  // Moves the clock during the request without firing timers, so the response seems to have taken
  // this long.
  vi.setSystemTime(Date.now() + roundTripMs)
  return new Response(null, { headers: { date, ...headers } })
})

let stop = () => {}
let reports: ClockSkew[] = []
/**
 * False also if nothing was reported, so tests that need the difference compare the reports
 * themselves.
 */
const isClockSkewed = () => reports.at(-1)?.isClockSkewed ?? false

beforeEach(() => {
  // A whole second, because the date header has no milliseconds. A fraction would be cut off, and
  // the expected skew wouldn't match exactly.
  vi.useFakeTimers({ now: new Date('2025-03-03T12:00:00Z') })
  vi.stubGlobal('fetch', fetchVersion)
  fetchVersion.mockClear()
  behindMs = 3 * MINUTE
  headers = {}
  roundTripMs = 0
  reports = []
})

afterEach(() => {
  // Removes the listeners from the shared document and window, which would otherwise react to
  // events in later tests.
  stop()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

async function start(): Promise<void> {
  stop = watchClockSkew(report => reports.push(report))
  // Advancing by zero lets the promises of the first check settle without moving the clock.
  await vi.advanceTimersByTimeAsync(0)
}

it('reports a wrong clock after a second check, and a correct one after the first', async () => {
  await start()
  await vi.advanceTimersByTimeAsync(14_000)
  expect(reports).toEqual([])
  await vi.advanceTimersByTimeAsync(1_000)
  expect(reports).toEqual([{ isClockSkewed: true, skewMs: behindMs }])
  await vi.advanceTimersByTimeAsync(10 * MINUTE)
  expect(isClockSkewed()).toBe(true)
  behindMs = 0
  // One regular check falls into these five minutes. A correct result needs no confirmation, so it
  // is reported immediately.
  await vi.advanceTimersByTimeAsync(5 * MINUTE)
  expect(isClockSkewed()).toBe(false)
})

it('repeats the check while two results differ', async () => {
  await start()
  // The results are 3, 8 and 8 minutes. The first two differ by 5, more than the tolerated 2, so
  // only the third confirms the one before.
  behindMs = 8 * MINUTE
  await vi.advanceTimersByTimeAsync(15_000)
  expect(reports).toEqual([])
  await vi.advanceTimersByTimeAsync(15_000)
  expect(isClockSkewed()).toBe(true)
})

// The lag is 180 seconds, and the age is subtracted from it: 60 leaves 120, which isn't above the
// threshold, and 180 leaves 0. An unreadable age leaves the full lag.
it.each([
  ['exactly two minutes', () => Object.assign(headers, { age: '60' }), false],
  ['an old date from a cache', () => Object.assign(headers, { age: '180' }), false],
  ['a response that took 12 seconds', () => (roundTripMs = 12_000), false],
  ['a response without a date', () => Object.assign(headers, { date: '' }), false],
  [
    'a date header that a proxy added a second time',
    () =>
      Object.assign(headers, { date: `${new Date(Date.now() - behindMs).toUTCString()}, ${new Date(0)}` }),
    true,
  ],
  ['an age that is not a number', () => Object.assign(headers, { age: 'old' }), true],
])('classifies %s', async (_what, arrange, expected) => {
  arrange()
  await start()
  await vi.advanceTimersByTimeAsync(15_000)
  expect(isClockSkewed()).toBe(expected)
})

it('checks again when the page is back, but at most once a minute', async () => {
  behindMs = 0
  await start()
  await vi.advanceTimersByTimeAsync(30_000)
  document.dispatchEvent(new Event('visibilitychange'))
  expect(fetchVersion).toHaveBeenCalledTimes(1)
  // Now 2.5 minutes after the start, before the first regular check at 5 minutes, so the second
  // request can only come from the event.
  await vi.advanceTimersByTimeAsync(2 * MINUTE)
  window.dispatchEvent(new Event('online'))
  expect(fetchVersion).toHaveBeenCalledTimes(2)
})

it('gets the time from the shell in the desktop app', async () => {
  vi.stubGlobal('vantri', { invoke: async () => Date.now() - behindMs })
  await start()
  await vi.advanceTimersByTimeAsync(15_000)
  expect(isClockSkewed()).toBe(true)
  expect(fetchVersion).not.toHaveBeenCalled()
})
