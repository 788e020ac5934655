import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type ClockSkew, watchClockSkew } from './clock-skew-watch'

const MINUTE = 60_000

/** How far the server's clock is behind, and what its answers carry besides. */
let behindMs = 0
let headers: Record<string, string> = {}
let roundTripMs = 0

const fetchVersion = vi.fn(async () => {
  const date = new Date(Date.now() - behindMs).toUTCString()
  vi.setSystemTime(Date.now() + roundTripMs)
  return new Response(null, { headers: { date, ...headers } })
})

let stop = () => {}
let reports: ClockSkew[] = []
const isClockSkewed = () => reports.at(-1)?.isClockSkewed ?? false

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2025-03-03T12:00:00Z') })
  vi.stubGlobal('fetch', fetchVersion)
  fetchVersion.mockClear()
  behindMs = 3 * MINUTE
  headers = {}
  roundTripMs = 0
  reports = []
})

afterEach(() => {
  stop()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

async function start(): Promise<void> {
  stop = watchClockSkew(report => reports.push(report))
  await vi.advanceTimersByTimeAsync(0)
}

it('believes in a wrong clock at the second look, and in a right one at the first', async () => {
  await start()
  await vi.advanceTimersByTimeAsync(14_000)
  expect(reports).toEqual([])
  await vi.advanceTimersByTimeAsync(1_000)
  expect(reports).toEqual([{ isClockSkewed: true, skewMs: behindMs }])
  await vi.advanceTimersByTimeAsync(10 * MINUTE)
  expect(isClockSkewed()).toBe(true)
  behindMs = 0
  await vi.advanceTimersByTimeAsync(5 * MINUTE)
  expect(isClockSkewed()).toBe(false)
})

it('asks again while two looks disagree', async () => {
  await start()
  behindMs = 8 * MINUTE
  await vi.advanceTimersByTimeAsync(15_000)
  expect(reports).toEqual([])
  await vi.advanceTimersByTimeAsync(15_000)
  expect(isClockSkewed()).toBe(true)
})

it.each([
  ['exactly two minutes', () => Object.assign(headers, { age: '60' }), false],
  ['an old date from a cache', () => Object.assign(headers, { age: '180' }), false],
  ['an answer that took 12 seconds', () => (roundTripMs = 12_000), false],
  ['an answer without a date', () => Object.assign(headers, { date: '' }), false],
  [
    'a date that a proxy has repeated with its own',
    () =>
      Object.assign(headers, { date: `${new Date(Date.now() - behindMs).toUTCString()}, ${new Date(0)}` }),
    true,
  ],
  ['an age that is no number', () => Object.assign(headers, { age: 'old' }), true],
])('judges %s', async (_what, arrange, expected) => {
  arrange()
  await start()
  await vi.advanceTimersByTimeAsync(15_000)
  expect(isClockSkewed()).toBe(expected)
})

it('looks again when the page comes back, but not at every glance', async () => {
  behindMs = 0
  await start()
  await vi.advanceTimersByTimeAsync(30_000)
  document.dispatchEvent(new Event('visibilitychange'))
  expect(fetchVersion).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(2 * MINUTE)
  window.dispatchEvent(new Event('online'))
  expect(fetchVersion).toHaveBeenCalledTimes(2)
})

it('takes the time from the shell in the desktop app', async () => {
  vi.stubGlobal('vantri', { invoke: async () => Date.now() - behindMs })
  await start()
  await vi.advanceTimersByTimeAsync(15_000)
  expect(isClockSkewed()).toBe(true)
  expect(fetchVersion).not.toHaveBeenCalled()
})
