// The cache for responses of the service, with its rules for refetches, retries and failed changes.
import {
  type FetchQueryOptions,
  focusManager,
  MutationCache,
  notifyManager,
  onlineManager,
  Query,
  QueryClient,
  type QueryKey,
} from '@tanstack/react-query'
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, ToastDisposition } from '@/core/events/process-updated'
import { formatApiError } from '@/core/http/api-error-details'
import { retry } from '@/core/http/retry'
import { isForbiddenOrNotFoundError, readErrorStatus, readRetryDelay } from './failures'

const STALE_TIME_MS = 60_000
const REFETCH_INTERVAL_MS = 60_000
const MIN_POLLING_DELAY_MS = 1_000
const MAX_RETRIES = 3
const FIRST_RETRY_DELAY_MS = 1_000
const MAX_RETRY_DELAY_MS = 30_000
const TOO_MANY_REQUESTS = 429
/** Focus and visibility events that are closer together belong to the same return of the user. */
const MIN_ABSENCE_MS = 750
const NO_RESPONSE = 0

// Components render a pending change before the next click. Otherwise a double click on "Save" would save twice.
notifyManager.setScheduler(queueMicrotask)

// If this window was visible behind another one, returning to it changes only its focus, not its visibility.
focusManager.setEventListener(refetch => {
  const listeners = new AbortController()
  let lastReturn = Number.NEGATIVE_INFINITY
  const handleReturn = () => {
    const now = performance.now()
    if (document.visibilityState === 'hidden' || now - lastReturn < MIN_ABSENCE_MS) return
    lastReturn = now
    refetch()
  }
  window.addEventListener('focus', handleReturn, { signal: listeners.signal })
  document.addEventListener('visibilitychange', handleReturn, { signal: listeners.signal })
  return () => listeners.abort()
})

// If the clock was set back, the cached data seems to come from the future, and the library would use it for hours.
const { isStaleByTime } = Query.prototype
Query.prototype.isStaleByTime = function (staleTime) {
  const isFromFuture = staleTime !== 'static' && this.state.dataUpdatedAt > Date.now()
  return isFromFuture || isStaleByTime.call(this, staleTime)
}

export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      staleTime: STALE_TIME_MS,
      retry: shouldRetry,
      retryDelay: queryRetryDelay,
      refetchInterval: getRefetchIntervalUntilLoaded,
      // Without a network, requests fail immediately instead of waiting invisibly.
      networkMode: 'always',
      refetchOnReconnect: true,
    },
    // Without a network, a change must fail immediately, and not be sent minutes later, after the user has given up.
    mutations: { networkMode: 'always' },
  },
  mutationCache: new MutationCache({
    onError: (failure, _variables, _result, { options }) => {
      if (!options.onError) reportFailedChange(failure)
      if (readErrorStatus(failure) === NO_RESPONSE) refetchAfterLostResponse()
    },
  }),
})

/** Options that callers of a shared query can set. */
export interface QueryOptionOverrides {
  enabled?: boolean
  gcTime?: number
  staleTime?: number
  retry?: number | boolean
}

interface QueryWithState {
  state: { data: unknown; status: string; error: unknown; fetchStatus: string }
}

/** When the last request of a query ended, in milliseconds since the page was opened. */
const fetchEndTimes = new WeakMap<QueryWithState, number>()

/**
 * Returns the time until a query polls again. TanStack Query starts the timer again whenever the cached data changes.
 * With a constant interval, a user who changes one record after the other would never see new ones.
 */
function getPollingDelay(query: QueryWithState, interval: number): number {
  const now = performance.now()
  if (query.state.fetchStatus === 'fetching') fetchEndTimes.delete(query)
  else if (!fetchEndTimes.has(query)) fetchEndTimes.set(query, now)
  const endTime = fetchEndTimes.get(query) ?? now
  return Math.max(MIN_POLLING_DELAY_MS, endTime + interval - now)
}

/**
 * Returns a `refetchInterval` for a query that polls. If the query fails before it has data, it is repeated every
 * minute, like other queries. With `intervalUntilLoaded`, it is repeated at this interval, also if the records are
 * forbidden or missing.
 */
export function createPollingInterval(
  interval: number,
  { intervalUntilLoaded }: { intervalUntilLoaded?: number } = {},
): (query: QueryWithState) => number | false {
  return query => {
    if (query.state.data !== undefined) return getPollingDelay(query, interval)
    return intervalUntilLoaded
      ? getPollingDelay(query, intervalUntilLoaded)
      : getRefetchIntervalUntilLoaded(query)
  }
}

/**
 * Returns a `refetchInterval` for a record that the service still changes while `isPending` returns true. If the query
 * fails before it has data, it is repeated every minute, like other queries.
 */
export function createPollingIntervalWhile<Data>(
  isPending: (data: Data) => boolean,
  interval: number,
): (query: QueryWithState & { state: { data: Data | undefined } }) => number | false {
  const getInterval = createPollingInterval(interval)
  return query => {
    const { data } = query.state
    return data !== undefined && !isPending(data) ? false : getInterval(query)
  }
}

/**
 * The `refetchInterval` for components that hide old data after a failed refetch. The request is repeated every minute
 * until it succeeds, unless the record is forbidden or missing.
 */
export function getRefetchIntervalIfFailed({ state }: QueryWithState): number | false {
  return state.status === 'error' && !isForbiddenOrNotFoundError(state.error) && REFETCH_INTERVAL_MS
}

function getRefetchIntervalUntilLoaded(query: QueryWithState): number | false {
  return query.state.data === undefined && getRefetchIntervalIfFailed(query)
}

function shouldRetry(failureCount: number, failure: unknown): boolean {
  return (
    failureCount < MAX_RETRIES &&
    // TanStack Query would only retry once the page is visible. Until then, callers would wait for the query.
    focusManager.isFocused() &&
    onlineManager.isOnline() &&
    !isForbiddenOrNotFoundError(failure) &&
    readErrorStatus(failure) !== TOO_MANY_REQUESTS
  )
}

/** Returns the delay before a retry in milliseconds: what the service requests, or twice as long after each failure. */
export function queryRetryDelay(failureCount: number, failure: unknown): number {
  return readRetryDelay(failure) ?? Math.min(FIRST_RETRY_DELAY_MS * 2 ** failureCount, MAX_RETRY_DELAY_MS)
}

/**
 * Resolves once the pending requests of all queries whose key starts with `queryKey` have ended. Call this before a
 * refetch that follows a change, because a pending response may be older than the change. A query whose retry waits
 * until the page is visible doesn't count as pending.
 */
export async function waitForPendingQueries(queryKey: QueryKey): Promise<void> {
  const cache = queryClient.getQueryCache()
  const pending = new Set(cache.findAll({ queryKey, fetchStatus: 'fetching' }))
  if (pending.size === 0) return
  await new Promise<void>(resolve => {
    const unsubscribe = cache.subscribe(({ type, query }) => {
      if (type === 'removed' || query.state.fetchStatus !== 'fetching') pending.delete(query)
      if (pending.size > 0) return
      unsubscribe()
      resolve()
    })
  })
}

/**
 * Fetches a query again, and repeats failed requests even in a hidden page. A pending request is replaced, because its
 * response may be older. Its callers get the new response too.
 */
export function refetchWithRetries<Data, Failure, Key extends QueryKey>(
  query: FetchQueryOptions<Data, Failure, Data, Key>,
): Promise<Data> {
  return retry(() => {
    void queryClient.cancelQueries({ queryKey: query.queryKey, exact: true }, { silent: true })
    return queryClient.fetchQuery({ ...query, staleTime: 0, retry: false })
  }, isForbiddenOrNotFoundError)
}

/**
 * Marks all data as stale after a change without a response, which may still have succeeded. Data in use is refetched
 * immediately or, if the app is offline, when it reconnects.
 */
function refetchAfterLostResponse(): void {
  void queryClient.invalidateQueries({ refetchType: onlineManager.isOnline() ? 'active' : 'none' })
}

/** Shows an error toast for a failed change that has no error handler. */
function reportFailedChange(failure: unknown): void {
  EmitterService.emit(PROCESS_UPDATED, {
    disposition: ToastDisposition.Error,
    domain: 'GENERAL',
    operation: 'change',
    message: formatApiError(failure),
  })
}
