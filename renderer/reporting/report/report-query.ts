import { queryOptions, skipToken } from '@tanstack/react-query'
import type { ApiResponse } from '@/core/http/api-response'
import type { RequestOptions } from '@/core/http/transport'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { InvalidReportPeriodReason, ReportPeriod } from './period'

interface Range {
  start: string
  end: string
}

/** Creates the query for a report. An invalid period sends no request. */
export function reportQuery<Params extends object, Segment>(
  report: 'answer-rate' | 'number-comparison' | 'extension-comparison',
  period: ReportPeriod | InvalidReportPeriodReason,
  params: Params,
  sendRequest: (
    params: Params & Range,
    options: RequestOptions,
  ) => Promise<ApiResponse<{ segments: Segment[] }>>,
) {
  const range = typeof period === 'string' ? undefined : { start: period.start, end: period.end }
  return queryOptions({
    queryKey: ['reporting', report, range, params],
    queryFn: range
      ? async ({ signal }) => {
          const response = unwrapResponse(await sendRequest({ ...params, ...range }, { signal }))
          // The response may have no body.
          if (!response) throw new Error(`No data returned from ${report}`)
          return response.segments ?? []
        }
      : skipToken,
    retry: false,
  })
}
