import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { OffThreadTimer } from './off-thread-timer'

/** Mocks a worker. The test sends its messages. */
class FakeWorker {
  static latest: FakeWorker | undefined
  onmessage?: (event: { data: number }) => void
  onerror?: () => void
  readonly requests: { id: number; delayMs: number }[] = []
  terminate = vi.fn()
  constructor() {
    FakeWorker.latest = this
  }
  postMessage(message: { id: number; delayMs: number }) {
    this.requests.push(message)
  }
}

const fired: string[] = []

beforeEach(() => {
  vi.useFakeTimers()
  fired.length = 0
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

it('calls back when the worker responds, unless the timer was cleared', () => {
  vi.stubGlobal('Worker', FakeWorker)
  const timer = new OffThreadTimer()
  timer.set(() => fired.push('first'), 1000)
  timer.clear(timer.set(() => fired.push('second'), 1000))
  vi.advanceTimersByTime(5000)
  expect(fired).toEqual([])
  for (const { id } of FakeWorker.latest?.requests ?? []) FakeWorker.latest?.onmessage?.({ data: id })
  expect(fired).toEqual(['first'])
})

it('keeps the time of all timers if the worker fails', () => {
  vi.stubGlobal('Worker', FakeWorker)
  const timer = new OffThreadTimer()
  timer.set(() => fired.push('first'), 10_000)
  timer.set(() => fired.push('second'), 20_000)
  vi.advanceTimersByTime(4000)
  FakeWorker.latest?.onerror?.()
  expect(timer.usesWorker()).toBe(false)
  vi.advanceTimersByTime(5999)
  expect(fired).toEqual([])
  vi.advanceTimersByTime(1)
  expect(fired).toEqual(['first'])
  vi.advanceTimersByTime(10_000)
  expect(fired).toEqual(['first', 'second'])
})

it('works without a worker', () => {
  const timer = new OffThreadTimer()
  timer.set(() => fired.push('first'), 1000)
  timer.clear(timer.set(() => fired.push('second'), 1000))
  vi.advanceTimersByTime(1000)
  expect([timer.usesWorker(), ...fired]).toEqual([false, 'first'])
})
