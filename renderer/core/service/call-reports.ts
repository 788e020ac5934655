import type { Id } from './route'

/** What the service's assistant has made of a call. */
export interface CallReport {
  pbx_id: number
  call_id: number
  summary?: string | null
  fields?: CallReportField[] | null
}

interface CallReportField {
  key: string
  value: string
  /** Its place among the others; where it stands unless given. */
  order?: number | null
}

export interface CallReportRoutes {
  /** A call without a report is refused with the error "not_found". */
  'GET /tevra/call-analytics/v1/report': { query: { call_id: Id; pbx_id: number }; answer: CallReport }
}
