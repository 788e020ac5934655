/*
 * Builds the requests for call reports and adds those of the queue dashboard. The summary and
 * comparison requests take their query as the service names it. The metrics and timeseries
 * requests take a filter with other names, which `toMetricsQuery` translates before `find` sends
 * it.
 */
import type { CallDirection } from '../formats/call-records'
import type { ApiTransport, RequestOptions } from '../http/transport'
import { createQueueDashboardApi, type QueueRoutes } from './queues'
import { createRequestBuilders } from './route'

/**
 * A `Date` is sent in UTC, a string as it stands, so a string has to be in a format that the
 * service accepts.
 */
interface Period {
  start: Date | string
  end: Date | string
}

/**
 * `phone_number` becomes one parameter with commas, because `find` is used without `repeatsKeys`.
 * An empty array is left out of the URL, so it sends no filter instead of one that matches
 * nothing.
 */
interface SummaryQuery extends Period {
  pbx: number
  phone_number?: readonly string[] | undefined
  tz?: string | undefined
  group_by?: 'hour' | 'phone_number' | undefined
}

/** The call counts of an hour or a phone number. A missing count is 0. */
export interface AnswerRateCounts {
  dateRange: { start?: string | null; end?: string | null }
  phoneNumber?: string
  counts: { answered?: number; rejected?: number }
}

interface CallCounts {
  calls?: number
  seconds?: number
}

export interface PhoneNumberCallCounts {
  phoneNumber: string
  counts: CallCounts
}

export interface ExtensionCallCounts {
  extension: string
  counts: CallCounts
}

interface ExtensionComparisonQuery extends Period {
  pbx: number
  direction?: CallDirection | undefined
  extension?: readonly (number | string)[] | undefined
}

interface MetricsQuery extends Period {
  pbxes?: readonly number[] | undefined
  phone_number?: readonly string[] | undefined
  tz?: string | undefined
  granularity?: string | undefined
}

interface MetricsFilter {
  startDate: Date | string
  endDate: Date | string
  pbxIds?: readonly number[] | undefined
  phoneNumbers?: readonly string[] | undefined
}

interface TimeseriesFilter extends MetricsFilter {
  timezone?: string | undefined
  granularity?: string | undefined
}

export interface ReportingRoutes {
  'GET /app/v1/reporting/answer-rate/': { query: SummaryQuery; response: { segments: AnswerRateCounts[] } }
  'GET /app/v1/reporting/number-comparison/': {
    query: SummaryQuery
    response: { segments: PhoneNumberCallCounts[] }
  }
  'GET /app/v1/reporting/extension-comparison/': {
    query: ExtensionComparisonQuery
    response: { segments: ExtensionCallCounts[] }
  }
  'GET /app/v1/reporting/metrics/answer-rate/': { query: MetricsQuery }
  'GET /app/v1/reporting/metrics/call-volume/': { query: MetricsQuery }
  'GET /app/v1/reporting/timeseries/answer-rate/': { query: MetricsQuery }
  'GET /app/v1/reporting/timeseries/call-volume/': { query: MetricsQuery }
  'GET /app/v1/reporting/timeseries/voicemail-rate/': { query: MetricsQuery }
  'POST /app/v1/reporting/calls/': { body: object }
}

export function createReportingApi(transport: ApiTransport) {
  // `QueueRoutes` is part of the table because the login and logout routes below are defined
  // there.
  const { call, find, send } = createRequestBuilders<ReportingRoutes & QueueRoutes>(transport)

  // The route type is limited to the metrics routes, which share `MetricsQuery`, so one function
  // can serve them.
  const metrics =
    (route: `GET /app/v1/reporting/metrics/${'answer-rate' | 'call-volume'}/`) =>
    (filter: MetricsFilter, options?: RequestOptions) =>
      find(route)(toMetricsQuery(filter), options)
  // `timezone` and `granularity` are split off because `toMetricsQuery` doesn't pass them on. If
  // they are undefined, the query string omits them.
  const timeseries =
    (route: `GET /app/v1/reporting/timeseries/${'answer-rate' | 'call-volume' | 'voicemail-rate'}/`) =>
    ({ timezone, granularity, ...filter }: TimeseriesFilter, options?: RequestOptions) =>
      find(route)({ ...toMetricsQuery(filter), tz: timezone, granularity }, options)

  return {
    getAnswerRate: find('GET /app/v1/reporting/answer-rate/'),
    getNumberComparison: find('GET /app/v1/reporting/number-comparison/'),
    getExtensionComparison: find('GET /app/v1/reporting/extension-comparison/'),
    getAnswerRateMetrics: metrics('GET /app/v1/reporting/metrics/answer-rate/'),
    getAnswerRateTimeseries: timeseries('GET /app/v1/reporting/timeseries/answer-rate/'),
    getCallVolumeMetrics: metrics('GET /app/v1/reporting/metrics/call-volume/'),
    getCallVolumeTimeseries: timeseries('GET /app/v1/reporting/timeseries/call-volume/'),
    // Drops `granularity`, so it isn't sent even if a caller shares one filter among the
    // timeseries requests. `timezone` still goes out as `tz`.
    getVoicemailRateTimeseries: ({ granularity: _, ...filter }: TimeseriesFilter, options?: RequestOptions) =>
      timeseries('GET /app/v1/reporting/timeseries/voicemail-rate/')(filter, options),
    getCallsReport: send('POST /app/v1/reporting/calls/'),

    ...createQueueDashboardApi(transport),
    postQueueAgentLogin: call('POST /api/agents/{id}/login'),
    postQueueAgentLogout: call('POST /api/agents/{id}/logout'),
    transport,
  }
}

/**
 * Copies only these four fields: `pbxIds: [3, 7]` ends up as `pbxes=3,7` in the URL. A field added
 * to `MetricsFilter` has no effect until it is mapped here.
 */
function toMetricsQuery({ startDate, endDate, pbxIds, phoneNumbers }: MetricsFilter): MetricsQuery {
  return { start: startDate, end: endDate, pbxes: pbxIds, phone_number: phoneNumbers }
}
