/*
 * Runs the monitor on fake timers against a connection whose `getStats` calls the replaceable
 * `createStats`. A test therefore sets `createStats` before the first poll, moves the clock and
 * then looks at what the spied `telemetry.track` has received.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { telemetry } from '@/core/analytics/tracker'
import { Logger } from '@/core/logging/logger'
import { CallQualityMonitor } from './call-quality-monitor'

const POLL_MS = 10_000

let createStats: () => Promise<Map<string, object>>

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(telemetry, 'track')
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

function watch(): CallQualityMonitor {
  const connection = Object.assign(Object.create(null), {
    connectionState: 'connected',
    getStats: () => createStats(),
  })
  return new CallQualityMonitor({ callUuid: 'c1', direction: 'inbound' }, connection, new Logger('test'))
}

/** Makes each report contain 100 more received packets, and this many more lost ones. */
function simulateLoss(lost: number): void {
  let packets = 0
  createStats = async () => {
    packets += 100
    // The counters grow with each report, since the monitor evaluates the difference of two
    // reports. With 10 lost for 100 received packets, that is 10 / 110, or about 9 %, which is
    // above the limit of 5 %.
    const counters = {
      packetsReceived: packets,
      packetsLost: (packets / 100) * lost,
      totalSamplesReceived: packets,
    }
    return new Map([['a', { type: 'inbound-rtp', kind: 'audio', ...counters }]])
  }
}

it('reports poor quality once, and a summary at the end of the call', async () => {
  simulateLoss(10)
  const monitor = watch()
  await vi.advanceTimersByTimeAsync(POLL_MS)
  // The first report is only the baseline, so there is no sample yet.
  expect(telemetry.track).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(3 * POLL_MS)
  monitor.stop()
  // The second call must not send another summary.
  monitor.stop()
  expect(vi.mocked(telemetry.track).mock.calls.map(([, event]) => event)).toEqual([
    'call_quality_degraded',
    'call_quality_summary',
  ])
  expect(telemetry.track).toHaveBeenLastCalledWith(
    'sipc',
    'call_quality_summary',
    expect.objectContaining({ callUuid: 'c1', sampleCount: 3, degraded: true, durationMs: 4 * POLL_MS }),
  )
})

it('stops polling a connection without statistics, and sends no summary', async () => {
  // This promise never settles, so a poll can only end by its deadline. The third failure ends the
  // polling, although the clock runs for ten intervals.
  const getStats = vi.fn(() => new Promise<Map<string, object>>(() => {}))
  createStats = getStats
  const monitor = watch()
  await vi.advanceTimersByTimeAsync(10 * POLL_MS)
  expect(getStats).toHaveBeenCalledTimes(3)
  monitor.stop()
  expect(telemetry.track).not.toHaveBeenCalled()
})
