import { focusManager, MutationObserver, onlineManager, QueryObserver } from '@tanstack/react-query'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED } from '@/core/events/process-updated'
import {
  createPollingInterval,
  getRefetchIntervalIfFailed,
  queryClient,
  queryRetryDelay,
  refetchWithRetries,
  waitForPendingQueries,
} from './query-client'

beforeEach(() => void vi.useFakeTimers({ now: Date.parse('2026-03-01T12:00:00Z') }))
afterEach(() => {
  vi.useRealTimers()
  focusManager.setFocused(undefined)
  queryClient.clear()
})

it.each([
  ['a server error', { status: 503 }, 4],
  ['too many requests', { status: 429 }, 1],
  ['a missing record', { status: 404 }, 1],
  ['too many requests, with the status in the response', { response: { status: 429 } }, 1],
  [
    'too many requests, with the status in the original error',
    { originalError: { response: { status: 429 } } },
    1,
  ],
])('retries only if that can help: %s', async (_what, failure, attempts) => {
  const fetchList = vi.fn().mockRejectedValue(failure)
  const result = queryClient.fetchQuery({ queryKey: ['list'], queryFn: fetchList }).catch(error => error)
  await vi.runAllTimersAsync()
  expect(await result).toBe(failure)
  expect(fetchList).toHaveBeenCalledTimes(attempts)
})

it.each([
  ['seconds', { headers: { 'retry-after': '120' } }, 120_000],
  ['a date', { response: { headers: { 'Retry-After': 'Sun, 01 Mar 2026 12:00:05 GMT' } } }, 5_000],
  ['a date in the past', { headers: { 'Retry-After': 'Sun, 01 Mar 2026 11:00:00 GMT' } }, 0],
  ['something else', { headers: { 'Retry-After': 'later' } }, 4_000],
  ['nothing', new Error('no response'), 4_000],
])('delays the retry if `Retry-After` contains %s', (_what, failure, delay) => {
  expect(queryRetryDelay(2, failure)).toBe(delay)
})

it.each([
  ['an outage', { status: 503 }, {}, true],
  [
    'an outage, for a query that polls every hour',
    { status: 503 },
    { refetchInterval: createPollingInterval(3_600_000) },
    true,
  ],
  ['a forbidden request', { status: 403 }, {}, false],
  [
    'a forbidden request, for a query that polls until it has loaded',
    { status: 403 },
    { refetchInterval: createPollingInterval(3_600_000, { intervalUntilLoaded: 45_000 }) },
    true,
  ],
])('refetches every minute until a query has data: %s', async (_what, failure, options, isRefetched) => {
  const fetchList = vi.fn().mockRejectedValue(failure)
  const observer = new QueryObserver(queryClient, { queryKey: ['list'], queryFn: fetchList, ...options })
  const unsubscribe = observer.subscribe(() => {})
  await vi.advanceTimersByTimeAsync(30_000)
  fetchList.mockClear().mockResolvedValue('known')
  await vi.advanceTimersByTimeAsync(20 * 60_000)
  unsubscribe()
  // Once the query has data, it isn't refetched any more.
  expect(fetchList).toHaveBeenCalledTimes(Number(isRefetched))
})

it('polls on time while the user changes the cached data, and waits for a whole interval after a slow response', async () => {
  const fetchTimes: number[] = []
  const start = Date.now()
  const fetchList = async () => {
    fetchTimes.push(Math.round((Date.now() - start) / 1000))
    await new Promise(resolve => setTimeout(resolve, fetchTimes.length === 3 ? 90_000 : 0))
    return 'known'
  }
  const query = { queryKey: ['list'], queryFn: fetchList, refetchInterval: createPollingInterval(60_000) }
  const unsubscribe = new QueryObserver(queryClient, query).subscribe(() => {})
  for (let change = 0; change < 48; change++) {
    await vi.advanceTimersByTimeAsync(7_000)
    queryClient.setQueryData(['list'], `change ${change}`)
  }
  unsubscribe()
  expect(fetchTimes).toEqual([0, 60, 120, 270, 330])
})

it('refetches every minute after a failed refetch if the component requests it', async () => {
  const fetchList = vi
    .fn()
    .mockResolvedValueOnce('known')
    .mockRejectedValueOnce({ status: 503 })
    .mockResolvedValue('new')
  const query = {
    queryKey: ['list'],
    queryFn: fetchList,
    retry: false,
    refetchInterval: getRefetchIntervalIfFailed,
  }
  const observer = new QueryObserver(queryClient, query)
  const unsubscribe = observer.subscribe(() => {})
  await vi.advanceTimersByTimeAsync(0)
  await observer.refetch()
  expect(observer.getCurrentResult()).toMatchObject({ isError: true, data: 'known' })
  await vi.advanceTimersByTimeAsync(20 * 60_000)
  unsubscribe()
  expect(observer.getCurrentResult()).toMatchObject({ isError: false, data: 'new' })
  expect(fetchList).toHaveBeenCalledTimes(3)
})

it('keeps no caller waiting until a hidden page is visible', async () => {
  const fetchList = vi.fn().mockRejectedValue({ status: 503 })
  const query = { queryKey: ['list'], queryFn: fetchList }
  // The user leaves the page before this request is repeated.
  void queryClient.fetchQuery(query).catch(() => {})
  await vi.advanceTimersByTimeAsync(0)
  focusManager.setFocused(false)
  const results = [
    waitForPendingQueries(['list']).then(() => 'done'),
    queryClient.fetchQuery({ ...query, queryKey: ['other list'] }).catch(({ status }) => status),
  ]
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await Promise.all(results)).toEqual(['done', 503])

  const refetched = refetchWithRetries(query)
  await vi.advanceTimersByTimeAsync(500)
  fetchList.mockResolvedValue('known')
  await vi.advanceTimersByTimeAsync(500)
  expect(await refetched).toBe('known')
})

it('refetches once when the user returns from another window, whether the page was hidden or not', async () => {
  const fetchList = vi.fn().mockResolvedValue('known')
  const observer = new QueryObserver(queryClient, { queryKey: ['list'], queryFn: fetchList, staleTime: 0 })
  queryClient.mount()
  const unsubscribe = observer.subscribe(() => {})
  await vi.advanceTimersByTimeAsync(5_000)
  fetchList.mockClear()
  const returnToPage = async (...events: [EventTarget, string][]) => {
    for (const [target, name] of events) {
      target.dispatchEvent(new Event(name))
      await vi.advanceTimersByTimeAsync(50)
    }
    await vi.advanceTimersByTimeAsync(5_000)
  }
  await returnToPage([window, 'focus'])
  expect(fetchList).toHaveBeenCalledTimes(1)
  await returnToPage([document, 'visibilitychange'], [window, 'focus'])
  expect(fetchList).toHaveBeenCalledTimes(2)
  unsubscribe()
  queryClient.unmount()
})

it('refetches data that is older than a minute', async () => {
  const fetchList = vi.fn().mockResolvedValue('known')
  const fetchQuery = () => queryClient.fetchQuery({ queryKey: ['list'], queryFn: fetchList })
  await fetchQuery()
  vi.advanceTimersByTime(59_000)
  await fetchQuery()
  expect(fetchList).toHaveBeenCalledTimes(1)
  vi.advanceTimersByTime(2_000)
  await fetchQuery()
  expect(fetchList).toHaveBeenCalledTimes(2)
})

it('refetches data that seems to come from the future, because the clock was set back', async () => {
  const fetchList = vi.fn().mockResolvedValue('known')
  const fetchQuery = () => queryClient.fetchQuery({ queryKey: ['list'], queryFn: fetchList })
  await fetchQuery()
  vi.setSystemTime(Date.now() - 3_600_000)
  await fetchQuery()
  await fetchQuery()
  expect(fetchList).toHaveBeenCalledTimes(2)
})

it('shows a toast for a failed change without an error handler, and never sends the change later', async () => {
  const handleProcessUpdate = vi.fn()
  const unsubscribe = EmitterService.subscribe({ eventType: PROCESS_UPDATED, callback: handleProcessUpdate })
  onlineManager.setOnline(false)
  const send = vi.fn().mockRejectedValue(new Error('no network'))
  const change = (options = {}) =>
    new MutationObserver(queryClient, { mutationFn: send, ...options }).mutate(undefined).catch(() => {})
  await change()
  await change({ onError: () => {} })
  onlineManager.setOnline(true)
  await vi.advanceTimersByTimeAsync(60_000)
  unsubscribe()
  expect(send).toHaveBeenCalledTimes(2)
  expect(handleProcessUpdate.mock.calls).toEqual([[expect.objectContaining({ operation: 'change' })]])
})

it('reports a pending change before the user can click the button again', async () => {
  const change = new MutationObserver(queryClient, { mutationFn: () => new Promise(() => {}) })
  const listener = vi.fn()
  const unsubscribe = change.subscribe(listener)
  void change.mutate()
  await Promise.resolve()
  unsubscribe()
  expect(listener).toHaveBeenCalledWith(expect.objectContaining({ isPending: true }))
})
