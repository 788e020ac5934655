import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { inBursts } from './in-bursts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it.each([
  ['one change that is told twice', [0, 5], 1],
  ['a second change soon after', [0, 100], 2],
  ['a hundred within a second', Array.from({ length: 100 }, (_, index) => index * 10), 2],
  ['news without an end', Array.from({ length: 600 }, (_, index) => index * 10), 4],
])('acts at once, and again when it has become quiet: %s', async (_what, moments, times) => {
  const act = vi.fn(async () => {})
  const tell = inBursts<string>(act)
  for (const moment of moments) setTimeout(() => tell('thread'), moment)
  await vi.advanceTimersByTimeAsync(30)
  expect(act).toHaveBeenCalledExactlyOnceWith(['thread'])
  await vi.advanceTimersByTimeAsync(10_000)
  expect(act).toHaveBeenCalledTimes(times)
})

it('goes on after a failure, with all that was told meanwhile', async () => {
  const act = vi.fn(async (_items: string[]) => {}).mockRejectedValueOnce(new Error('no answer'))
  const tell = inBursts<string>(act)
  tell('first')
  await vi.advanceTimersByTimeAsync(50)
  for (const item of ['second', 'third', 'second']) tell(item)
  await vi.advanceTimersByTimeAsync(1_000)
  expect(act.mock.calls).toEqual([[['first']], [['second', 'third']]])
})
