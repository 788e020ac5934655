import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { queryClient, queryRetryDelay } from './query-client'

beforeEach(() => void vi.useFakeTimers({ now: Date.parse('2026-03-01T12:00:00Z') }))
afterEach(() => {
  vi.useRealTimers()
  queryClient.clear()
})

it.each([
  ['a server error', { status: 503 }, 4],
  ['too many requests', { status: 429 }, 1],
  ['too many requests, told by the answer', { response: { status: 429 } }, 1],
  ['too many requests, told by the first error', { originalError: { response: { status: 429 } } }, 1],
])('asks again after %s', async (_what, failure, attempts) => {
  const ask = vi.fn().mockRejectedValue(failure)
  const answer = queryClient.fetchQuery({ queryKey: ['list'], queryFn: ask }).catch(error => error)
  await vi.runAllTimersAsync()
  expect(await answer).toBe(failure)
  expect(ask).toHaveBeenCalledTimes(attempts)
})

it.each([
  ['seconds', { headers: { 'retry-after': '120' } }, 120_000],
  ['a date', { response: { headers: { 'Retry-After': 'Sun, 01 Mar 2026 12:00:05 GMT' } } }, 5_000],
  ['a date in the past', { headers: { 'Retry-After': 'Sun, 01 Mar 2026 11:00:00 GMT' } }, 0],
  ['something else', { headers: { 'Retry-After': 'later' } }, 4_000],
  ['nothing', new Error('no answer'), 4_000],
])('waits for the third attempt when the service asks for %s', (_what, failure, delay) => {
  expect(queryRetryDelay(2, failure)).toBe(delay)
})
