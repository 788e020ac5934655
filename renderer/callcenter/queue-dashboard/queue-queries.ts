// Queries for the queue dashboard.
import { queryOptions } from '@tanstack/react-query'
import { isNotFoundError } from '@/core/cache/failures'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { getExtensionsKeyPrefix } from '@/core/records/extensions'
import type { Extension } from '@/core/service/extensions'
import type { Pbx } from '@/core/service/pbxes'
import { getApiFamilies } from '@/core/session/use-api'

/** Higher than the number of queues in any PBX. */
const MAX_QUEUES = 999
const MINUTE_MS = 60_000
/** The end of the statistics' period is rounded down to the refresh interval, or to this if that is shorter. */
const MIN_STEP_MS = 1_000

export function callQueuesQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...getExtensionsKeyPrefix(pbxId), 'queues'],
    queryFn: async ({ signal }): Promise<Extension[]> => {
      const query = { pbx_id: pbxId, type: 'ExtensionCallQueue', limit: MAX_QUEUES }
      const response = await getApiFamilies().extensions.getExtensions(query, { signal })
      return isNotFoundError(response) ? [] : unwrapResponse(response).results
    },
    retry: 1,
  })
}

/** Begins the cache keys of all data that is polled while a queue is shown. */
export const getLiveQueuesKeyPrefix = (pbxId: number) => ['liveQueues', pbxId]
const getLiveQueueKeyPrefix = (pbxId: number, queue: Extension) => [
  ...getLiveQueuesKeyPrefix(pbxId),
  queue.number,
]

/** Creates a query whose data is always stale, so each mounting component fetches it again. */
function liveQuery<Data>(queryKey: unknown[], fetchData: (signal: AbortSignal) => Promise<Data>) {
  return queryOptions({ queryKey, queryFn: ({ signal }) => fetchData(signal), staleTime: 0 })
}

export function queueCallersQuery(pbx: Pbx, queue: Extension) {
  return liveQuery([...getLiveQueueKeyPrefix(pbx.id, queue), 'callers'], async signal => {
    const { getQueueDashboardCalls } = getApiFamilies().queues
    const { calls } = unwrapResponse(await getQueueDashboardCalls(pbx.uuid, queue.number, { signal }))
    return calls ?? []
  })
}

export function queueAgentsQuery(pbx: Pbx, queue: Extension) {
  return liveQuery([...getLiveQueueKeyPrefix(pbx.id, queue), 'agents'], async signal => {
    const { getQueueDashboardAgents } = getApiFamilies().queues
    const { activeAgents, inactiveAgents } = unwrapResponse(
      await getQueueDashboardAgents(pbx.uuid, queue.number, { signal }),
    )
    return { activeAgents: activeAgents ?? [], inactiveAgents: inactiveAgents ?? [] }
  })
}

interface Sample {
  minutes: number
  refreshInterval: number
}

export function queueStatisticsQuery(pbx: Pbx, queue: Extension, { minutes, refreshInterval }: Sample) {
  return liveQuery([...getLiveQueueKeyPrefix(pbx.id, queue), 'summary', minutes], async signal => {
    const step = Math.max(refreshInterval, MIN_STEP_MS)
    const end = Math.floor(Date.now() / step) * step
    const query = {
      start: new Date(end - minutes * MINUTE_MS).toISOString(),
      end: new Date(end).toISOString(),
      pbxes: String(pbx.id),
      queue: queue.number,
    }
    return unwrapResponse(await getApiFamilies().queues.getQueueMetrics(query, { signal })).data
  })
}
