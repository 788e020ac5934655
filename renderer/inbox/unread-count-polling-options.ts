import { createPollingInterval } from '@/core/cache/query-client'

const POLL_INTERVAL_MS = 5 * 60_000

/**
 * Query options for the counts in the navigation, which is always visible. Realtime events refetch them in between.
 */
export const unreadCountPollingOptions = {
  refetchInterval: createPollingInterval(POLL_INTERVAL_MS),
}
