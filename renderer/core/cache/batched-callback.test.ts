import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createBatchedCallback } from './batched-callback'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it.each([
  ['one change with two events', [0, 5], 1],
  ['a second change soon after', [0, 100], 2],
  ['a hundred events within a second', Array.from({ length: 100 }, (_, index) => index * 10), 2],
  ['continuous events', Array.from({ length: 600 }, (_, index) => index * 10), 4],
])('runs immediately, and again after a pause: %s', async (_what, eventTimes, calls) => {
  const handleItems = vi.fn()
  const addItem = createBatchedCallback<string>(handleItems)
  for (const time of eventTimes) setTimeout(() => addItem('thread'), time)
  await vi.advanceTimersByTimeAsync(30)
  expect(handleItems).toHaveBeenCalledExactlyOnceWith(['thread'])
  await vi.advanceTimersByTimeAsync(10_000)
  expect(handleItems).toHaveBeenCalledTimes(calls)
})

it('collects the items of the pause, and does not wait for the earlier ones', async () => {
  const handleItems = vi.fn((_items: string[]) => new Promise(() => {}))
  const addItem = createBatchedCallback<string>(handleItems)
  addItem('first')
  await vi.advanceTimersByTimeAsync(50)
  for (const item of ['second', 'third', 'second']) addItem(item)
  await vi.advanceTimersByTimeAsync(1_000)
  expect(handleItems.mock.calls).toEqual([[['first']], [['second', 'third']]])
})
