/** The reason why a request failed. */
export type ApiFailureReason =
  | 'CLIENT_ERROR'
  | 'SERVER_ERROR'
  | 'TIMEOUT_ERROR'
  | 'CONNECTION_ERROR'
  | 'NETWORK_ERROR'
  | 'CANCEL_ERROR'
  | 'UNKNOWN_ERROR'
  /** The response to a change was lost, and the app can't find out whether the change was made. */
  | 'UNCONFIRMED'

/** Response headers by lower-case name. */
export type ResponseHeaders = Readonly<Record<string, string>>

interface ApiSuccess<Body> {
  ok: true
  /** The parsed body, or null if it was empty. */
  data: Body
  status: number
  headers?: ResponseHeaders
}

export interface FailedApiResponse {
  ok: false
  /** The parsed body of the error response, or null. */
  data: unknown
  /** 0 without a response. */
  status: number
  headers?: ResponseHeaders
  problem: ApiFailureReason
}

/** The result of every request. Failed requests don't throw, so callers must check `ok`. */
export type ApiResponse<Body> = ApiSuccess<Body> | FailedApiResponse
