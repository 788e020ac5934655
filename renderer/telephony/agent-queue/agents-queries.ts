// Queries for the agents of a PBX and for their custom statuses, which administrators define. The gateway identifies a
// PBX only by its uuid.
import { queryOptions, skipToken } from '@tanstack/react-query'
import { CALL_CENTER_AGENTS_KEY_PREFIX, CUSTOM_STATUSES_KEY_PREFIX } from '@/core/cache/query-keys'
import type { Pbx as PbxRecord } from '@/core/service/pbxes'
import { fetchAllPages, getCallCenterAgentApi, toAgentStatus } from './call-center-agent-api'
import { GatewayErrorReporter } from './gateway-errors'

type Pbx = Pick<PbxRecord, 'id' | 'uuid'> | undefined

const statusErrorReporter = new GatewayErrorReporter('custom-statuses')
const agentErrorReporter = new GatewayErrorReporter('agent-statuses')

export const getCustomStatusesQueryKey = (pbxId?: number) => [...CUSTOM_STATUSES_KEY_PREFIX, pbxId]

export function customStatusesQuery(pbx: Pbx) {
  return queryOptions({
    queryKey: getCustomStatusesQueryKey(pbx?.id),
    queryFn: pbx
      ? ({ signal }) =>
          statusErrorReporter.watch(pbx.id, async () => {
            const statuses = await fetchAllPages(query =>
              getCallCenterAgentApi().listAgentStatuses(pbx.uuid, query, { signal }),
            )
            return statuses.map(toAgentStatus)
          })
      : skipToken,
  })
}

const getUserAgentsQueryKey = (pbxId?: number) => [...CALL_CENTER_AGENTS_KEY_PREFIX, pbxId]

export function callCenterAgentsQuery(pbx: Pbx) {
  return queryOptions({
    queryKey: getUserAgentsQueryKey(pbx?.id),
    queryFn: pbx
      ? ({ signal }) =>
          agentErrorReporter.watch(pbx.id, async () => {
            const agents = await fetchAllPages(query =>
              getCallCenterAgentApi().listUserAgents(pbx.uuid, query, { signal }),
            )
            return agents.map(agent => ({
              ...agent,
              extension_uuid: agent.extension || agent.extension_uuid,
            }))
          })
      : skipToken,
  })
}
