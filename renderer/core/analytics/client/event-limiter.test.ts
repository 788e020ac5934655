import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AnalyticsEventLimiter, type DroppedEventCount } from './event-limiter'

const reports: DroppedEventCount[] = []
let limiter: AnalyticsEventLimiter

beforeEach(() => {
  vi.useFakeTimers()
  reports.length = 0
  limiter = new AnalyticsEventLimiter(dropped => reports.push(dropped))
})
afterEach(() => vi.useRealTimers())

it('drops duplicates within ten seconds, and reports them unless they follow within a second', () => {
  const sendEvent = (afterMs: number, fields?: object) => {
    vi.advanceTimersByTime(afterMs)
    return limiter.accepts('vm_vm_slctd', fields)
  }
  expect([
    sendEvent(0, { id: 1 }),
    sendEvent(500, { id: 1 }),
    sendEvent(0, { id: 2 }),
    sendEvent(0),
    sendEvent(0),
  ]).toEqual([true, false, true, true, true])
  expect(reports).toEqual([])
  expect([sendEvent(4500, { id: 1 }), sendEvent(4999, { id: 1 }), sendEvent(1, { id: 1 })]).toEqual([
    false,
    false,
    true,
  ])
  expect(reports).toEqual([{ event_name: 'vm_vm_slctd', reason: 'duplicate_payload', dropped_count: 1 }])
})

it('never treats events as duplicates if their fields cannot be serialized', () => {
  const circle: { self?: object } = {}
  circle.self = circle
  expect([limiter.accepts('a', circle), limiter.accepts('a', circle)]).toEqual([true, true])
})

it.each([
  ['wp_dnd_on', 1000, 'hourly_cap', 3_600_000],
  ['ws_reconnect', 200, 'daily_cap', 86_400_000],
])('accepts %s up to %i times within its time window', (name, max, reason, windowMs) => {
  const accepted = Array.from({ length: max + 2 }, () => limiter.accepts(name, undefined))
  expect(accepted.filter(Boolean)).toHaveLength(max)
  expect(reports).toEqual([{ event_name: name, reason, dropped_count: 1 }])
  vi.advanceTimersByTime(windowMs - 1)
  expect(limiter.accepts(name, undefined)).toBe(false)
  expect(reports.at(-1)).toMatchObject({ dropped_count: 2 })
  vi.advanceTimersByTime(1)
  expect(limiter.accepts(name, undefined)).toBe(true)
})
