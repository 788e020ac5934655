// The AI agents of a PBX, which are configured in a separate service.
import { queryOptions } from '@tanstack/react-query'
import { formatApiError } from '@/core/http/api-error-details'
import type { ApiResponse } from '@/core/http/api-response'
import { getApiFamilies } from '@/core/session/use-api'

const MAX_AGENTS = 100
const AI_AGENTS_STALE_TIME_MS = 30_000

export function aiAgentsQuery(pbxId: number) {
  const params = { 'vantri-pbx-id': pbxId, limit: MAX_AGENTS }
  return queryOptions({
    queryKey: ['ai-config', 'agents', 'list', params],
    queryFn: async ({ signal }) => {
      const response = await getApiFamilies().aiConfiguration.getAgents(params, { signal })
      return unwrapAiConfigResponse(response).results.filter(agent => !agent.signalsAiPhoneNumber)
    },
    staleTime: AI_AGENTS_STALE_TIME_MS,
  })
}

/** Returns the body of a response, or throws an error with a readable message. */
function unwrapAiConfigResponse<Data>(response: ApiResponse<Data>): Data {
  if (response.ok) return response.data
  const { status, data } = response
  const reason = formatApiError(response)
  const fallback = status ? `API request failed with status ${status}` : 'API request failed'
  throw Object.assign(new Error(reason || fallback), { status, data })
}
