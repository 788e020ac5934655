import { queryOptions } from '@tanstack/react-query'
import { isNotFoundError } from '@/core/cache/failures'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { AiCallSummaryRoutes } from '@/core/service/call-reports'
import { createRequestBuilders } from '@/core/service/route'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { parseAiCallSummary } from './ai-call-summary'

/**
 * Creates the query for the AI summary of a call. Its data is `null` if there is no summary. It isn't cached after use,
 * since the service may rewrite the summary at any time.
 */
export function aiCallSummaryQuery(pbxId: number, callId: number) {
  return queryOptions({
    queryKey: ['callReport', pbxId, callId],
    queryFn: async ({ signal }) => {
      const fetchReport = createRequestBuilders<AiCallSummaryRoutes>(getGatewayTransport()).find(
        'GET /tevra/call-analytics/v1/report',
      )
      const response = await fetchReport({ call_id: callId, pbx_id: pbxId }, { signal })
      if (!response.ok && isNotFoundError(response) && readErrorCode(response.data) === 'not_found')
        return null
      const report = unwrapResponse(response)
      if (report?.call_id !== callId || report.pbx_id !== pbxId) throw new Error('invalid_response')
      return parseAiCallSummary(report) ?? null
    },
    staleTime: 0,
    gcTime: 0,
    refetchOnWindowFocus: false,
    retry: false,
  })
}

function readErrorCode(body: unknown): unknown {
  return typeof body === 'object' && body ? Reflect.get(body, 'error') : undefined
}
