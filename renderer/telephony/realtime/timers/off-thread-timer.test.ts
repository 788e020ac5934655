import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { OffThreadTimer } from './off-thread-timer'

/** Mocks a worker. The test sends its messages. */
class FakeWorker {
  static latest: FakeWorker | undefined
  onmessage?: (event: { data: number }) => void
  onerror?: () => void
  readonly asked: { id: number; delayMs: number }[] = []
  terminate = vi.fn()
  constructor() {
    FakeWorker.latest = this
  }
  postMessage(message: { id: number; delayMs: number }) {
    this.asked.push(message)
  }
}

const rung: string[] = []

beforeEach(() => {
  vi.useFakeTimers()
  rung.length = 0
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

it('calls back when the worker responds, unless the timer was cleared', () => {
  vi.stubGlobal('Worker', FakeWorker)
  const timer = new OffThreadTimer()
  timer.set(() => rung.push('first'), 1000)
  timer.clear(timer.set(() => rung.push('second'), 1000))
  vi.advanceTimersByTime(5000)
  expect(rung).toEqual([])
  for (const { id } of FakeWorker.latest?.asked ?? []) FakeWorker.latest?.onmessage?.({ data: id })
  expect(rung).toEqual(['first'])
})

it('keeps the time of all timers if the worker fails', () => {
  vi.stubGlobal('Worker', FakeWorker)
  const timer = new OffThreadTimer()
  timer.set(() => rung.push('first'), 10_000)
  timer.set(() => rung.push('second'), 20_000)
  vi.advanceTimersByTime(4000)
  FakeWorker.latest?.onerror?.()
  expect(timer.usesWorker()).toBe(false)
  vi.advanceTimersByTime(5999)
  expect(rung).toEqual([])
  vi.advanceTimersByTime(1)
  expect(rung).toEqual(['first'])
  vi.advanceTimersByTime(10_000)
  expect(rung).toEqual(['first', 'second'])
})

it('works without a worker', () => {
  const timer = new OffThreadTimer()
  timer.set(() => rung.push('first'), 1000)
  timer.clear(timer.set(() => rung.push('second'), 1000))
  vi.advanceTimersByTime(1000)
  expect([timer.usesWorker(), ...rung]).toEqual([false, 'first'])
})
