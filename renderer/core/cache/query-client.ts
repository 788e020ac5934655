// What the page knows from the service: good for a minute, and asked for again with patience.
import {
  focusManager,
  MutationCache,
  notifyManager,
  onlineManager,
  QueryClient,
  type QueryKey,
} from '@tanstack/react-query'
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, ToastDisposition } from '@/core/events/process-updated'
import { formatRefusal } from '@/core/http/refusal'
import { isFinal, readRetryAfter, readStatus } from './failures'

const FRESH_MS = 60_000
const ASK_AGAIN_MS = 60_000
const MOST_RETRIES = 3
const FIRST_DELAY_MS = 1_000
const LONGEST_DELAY_MS = 30_000
const TOO_MANY_REQUESTS = 429
/** The events of focus and visibility that follow each other faster belong to one return of the user. */
const SHORTEST_ABSENCE_MS = 750
const NO_RESPONSE = 0

// Screens hear of a change before the next press, not some time after it: a double click on "Save" would save twice.
notifyManager.setScheduler(queueMicrotask)

// A user who returns from another window may have seen this one all the time: then only its focus changes.
focusManager.setEventListener(refetch => {
  const stopping = new AbortController()
  let lastReturn = Number.NEGATIVE_INFINITY
  const handleReturn = () => {
    const now = performance.now()
    if (document.visibilityState === 'hidden' || now - lastReturn < SHORTEST_ABSENCE_MS) return
    lastReturn = now
    refetch()
  }
  window.addEventListener('focus', handleReturn, { signal: stopping.signal })
  document.addEventListener('visibilitychange', handleReturn, { signal: stopping.signal })
  return () => stopping.abort()
})

export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      staleTime: FRESH_MS,
      retry: shouldRetry,
      retryDelay: queryRetryDelay,
      refetchInterval: askUntilKnown,
      // Without a network a question fails at once, where it would otherwise wait unseen …
      networkMode: 'always',
      refetchOnReconnect: true,
    },
    // … and so does a change: it must not leave by itself minutes later, when it was given up.
    mutations: { networkMode: 'always' },
  },
  mutationCache: new MutationCache({
    onError: (failure, _variables, _result, { options }) => {
      if (!options.onError) reportFailedChange(failure)
      if (readStatus(failure) === NO_RESPONSE) refetchChanged()
    },
  }),
})

/** What the caller of a shared query may choose about it. */
export interface QueryChoices {
  enabled?: boolean
  gcTime?: number
  staleTime?: number
  retry?: number | boolean
}

interface AskedQuery {
  state: { data: unknown; status: string; error: unknown }
}

/** For a query that polls: what was never answered is asked for as soon as any other such question. */
export function pollEvery(interval: number): (query: AskedQuery) => number | false {
  return query => (query.state.data === undefined ? askUntilKnown(query) : interval)
}

/** For a screen that hides what it knew when the service fails to tell it anew. */
export function askUntilAnswered({ state }: AskedQuery): number | false {
  return state.status === 'error' && !isFinal(state.error) && ASK_AGAIN_MS
}

function askUntilKnown(query: AskedQuery): number | false {
  return query.state.data === undefined && askUntilAnswered(query)
}

function shouldRetry(failureCount: number, failure: unknown): boolean {
  return (
    failureCount < MOST_RETRIES &&
    onlineManager.isOnline() &&
    !isFinal(failure) &&
    readStatus(failure) !== TOO_MANY_REQUESTS
  )
}

/** In milliseconds: as long as the service asks for, else twice as long after each failure. */
export function queryRetryDelay(failureCount: number, failure: unknown): number {
  return readRetryAfter(failure) ?? Math.min(FIRST_DELAY_MS * 2 ** failureCount, LONGEST_DELAY_MS)
}

/**
 * Resolves once nothing below this key is being asked for. Whoever has heard of a change waits for that before asking
 * anew: an answer that is under way may have been written before it.
 */
export async function waitForAnswers(queryKey: QueryKey): Promise<void> {
  await queryClient.refetchQueries({ queryKey, fetchStatus: 'fetching' }, { cancelRefetch: false })
}

/** Without a response, the service may have made the change all the same. Offline, the reconnect refetches the rest. */
function refetchChanged(): void {
  void queryClient.invalidateQueries({ refetchType: onlineManager.isOnline() ? 'active' : 'none' })
}

/** Shows the toast of a change that has no error handler. */
function reportFailedChange(failure: unknown): void {
  EmitterService.emit(PROCESS_UPDATED, {
    disposition: ToastDisposition.Error,
    domain: 'GENERAL',
    operation: 'change',
    message: formatRefusal(failure),
  })
}
