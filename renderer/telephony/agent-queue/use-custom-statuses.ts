import { useQuery } from '@tanstack/react-query'
import { createPollingInterval } from '@/core/cache/query-client'
import type { Pbx } from '@/core/service/pbxes'
import { customStatusesQuery } from './agents-queries'
import type { AgentStatus } from './call-center-agent-api'

const POLL_INTERVAL_MS = 5 * 60_000
const NO_STATUSES: readonly AgentStatus[] = []

/**
 * Returns the custom statuses that agents can select. Undefined while they are loading, and an empty list if that has
 * failed.
 */
export function useCustomStatuses(pbx: Pbx | undefined): readonly AgentStatus[] | undefined {
  const { data, isFetched } = useQuery({
    ...customStatusesQuery(pbx),
    // Administrators may add statuses while the window is open.
    refetchInterval: createPollingInterval(POLL_INTERVAL_MS),
  })
  return data ?? (isFetched ? NO_STATUSES : undefined)
}
