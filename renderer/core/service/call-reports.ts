import type { Id } from './route'

/** An AI-generated summary of a call. */
export interface AiCallSummary {
  pbx_id: number
  call_id: number
  summary?: string | null
  fields?: CallReportField[] | null
}

interface CallReportField {
  key: string
  value: string
  /** Position among the fields. Defaults to the position in the list. */
  order?: number | null
}

export interface AiCallSummaryRoutes {
  /** Responds with the error "not_found" if the call has no summary. */
  'GET /tevra/call-analytics/v1/report': { query: { call_id: Id; pbx_id: number }; response: AiCallSummary }
}
