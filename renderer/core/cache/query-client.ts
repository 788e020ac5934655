// What the page knows from the service: good for a minute, and asked for again with patience.
import { QueryClient } from '@tanstack/react-query'

const FRESH_MS = 60_000
const MOST_RETRIES = 3
const FIRST_DELAY_MS = 1_000
const LONGEST_DELAY_MS = 30_000
const TOO_MANY_REQUESTS = 429

export const queryClient = new QueryClient({
  defaultOptions: { queries: { staleTime: FRESH_MS, retry: shouldRetry, retryDelay: queryRetryDelay } },
})

/** What the caller of a shared query may choose about it. */
export interface QueryChoices {
  enabled?: boolean
  gcTime?: number
  staleTime?: number
  retry?: number | boolean
}

function shouldRetry(failureCount: number, failure: unknown): boolean {
  const status = findAnswers(failure)
    .map(answer => read(answer, 'status'))
    .find(value => value != null)
  return failureCount < MOST_RETRIES && status !== TOO_MANY_REQUESTS
}

/** In milliseconds: as long as the service asks for, else twice as long after each failure. */
export function queryRetryDelay(failureCount: number, failure: unknown): number {
  return readRetryAfter(failure) ?? Math.min(FIRST_DELAY_MS * 2 ** failureCount, LONGEST_DELAY_MS)
}

function readRetryAfter(failure: unknown): number | undefined {
  const text = findAnswers(failure)
    .map(answer => read(answer, 'headers'))
    .flatMap(headers => [read(headers, 'Retry-After'), read(headers, 'retry-after')])
    .find(value => typeof value === 'string')
  if (text === undefined) return undefined
  const seconds = Number(text)
  const delay = Number.isFinite(seconds) ? seconds * 1_000 : Date.parse(text) - Date.now()
  return Number.isNaN(delay) ? undefined : Math.max(0, delay)
}

/** Failures come as answers, as errors that carry one, and as results that carry such an error. */
function findAnswers(failure: unknown): unknown[] {
  return [failure, read(failure, 'response'), read(read(failure, 'originalError'), 'response')]
}

function read(value: unknown, name: string): unknown {
  return typeof value === 'object' && value !== null ? Reflect.get(value, name) : undefined
}
