import { queryOptions } from '@tanstack/react-query'
import { isGone } from '@/core/cache/failures'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { CallReportRoutes } from '@/core/service/call-reports'
import { createOperations } from '@/core/service/route'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { parseAiCallSummary } from './ai-call-summary'

/**
 * Creates the query for the report about a call, which returns `null` if there is none. It isn't cached after use,
 * since the service may rewrite the report at any time.
 */
export function aiCallSummaryQuery(pbxId: number, callId: number) {
  return queryOptions({
    queryKey: ['callReport', pbxId, callId],
    queryFn: async ({ signal }) => {
      const findReport = createOperations<CallReportRoutes>(getGatewayTransport()).find(
        'GET /tevra/call-analytics/v1/report',
      )
      const answer = await findReport({ call_id: callId, pbx_id: pbxId }, { signal })
      if (!answer.ok && isGone(answer) && readError(answer.data) === 'not_found') return null
      const report = unwrapResponse(answer)
      if (report?.call_id !== callId || report.pbx_id !== pbxId) throw new Error('invalid_response')
      return parseAiCallSummary(report) ?? null
    },
    staleTime: 0,
    gcTime: 0,
    refetchOnWindowFocus: false,
    retry: false,
  })
}

function readError(body: unknown): unknown {
  return typeof body === 'object' && body ? Reflect.get(body, 'error') : undefined
}
