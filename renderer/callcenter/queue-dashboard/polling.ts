// Describes failing polls for the notice of a live screen.
import { useState } from 'react'
import { createPollingInterval } from '@/core/cache/query-client'

interface PolledQuery {
  data: unknown
  error: unknown
  isError: boolean
  isFetching: boolean
  errorUpdateCount: number
  errorUpdatedAt: number
}

export interface PollingErrorState {
  error: unknown
  isFetching: boolean
  /** Undefined when a response was final, such as a 404: then only the user can repeat the request. */
  nextRequest: { failedAt: Date; delayMs: number } | undefined
}

/** Returns the error to show for queries that poll with this interval, or undefined if none has failed. */
export function usePollingError(
  queries: readonly PolledQuery[],
  interval: number,
): PollingErrorState | undefined {
  // While a query without data is fetched again, its error is reset.
  const failed = queries.filter(
    ({ data, isError, errorUpdateCount }) => isError || (data === undefined && errorUpdateCount > 0),
  )
  const error = failed.find(query => query.error)?.error
  const [lastError, setLastError] = useState(error)
  if (error && error !== lastError) setLastError(error)
  if (failed.length === 0) return undefined

  const [nextRequest] = failed
    .flatMap(query => {
      const state = {
        data: query.data,
        status: 'error',
        fetchStatus: 'idle',
        error: query.error ?? lastError,
      }
      const delayMs = createPollingInterval(interval)({ state })
      return delayMs ? [{ failedAt: new Date(query.errorUpdatedAt), delayMs }] : []
    })
    .toSorted((left, right) => getRequestTime(left) - getRequestTime(right))
  return { error: lastError, isFetching: failed.some(({ isFetching }) => isFetching), nextRequest }
}

function getRequestTime({ failedAt, delayMs }: NonNullable<PollingErrorState['nextRequest']>): number {
  return failedAt.getTime() + delayMs
}
