import { pollEvery } from '@/core/cache/query-client'

const ASK_EVERY_MS = 5 * 60_000

/** For the numbers that stand in the navigation all day. What tells of a change at once asks in between. */
export const badgePolicy = {
  staleTime: ASK_EVERY_MS,
  refetchInterval: pollEvery(ASK_EVERY_MS),
  refetchOnWindowFocus: false,
}
