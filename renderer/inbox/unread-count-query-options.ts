import { createPollingInterval } from '@/core/cache/query-client'

const ASK_EVERY_MS = 5 * 60_000

/**
 * Query options for the counts in the navigation, which is always visible. Realtime events refetch them in between.
 */
export const unreadCountQueryOptions = {
  staleTime: ASK_EVERY_MS,
  refetchInterval: createPollingInterval(ASK_EVERY_MS),
  refetchOnWindowFocus: false,
}
