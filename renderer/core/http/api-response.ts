/** Why a request came to nothing. */
export type ApiProblem =
  | 'CLIENT_ERROR'
  | 'SERVER_ERROR'
  | 'TIMEOUT_ERROR'
  | 'CONNECTION_ERROR'
  | 'NETWORK_ERROR'
  | 'CANCEL_ERROR'
  | 'UNKNOWN_ERROR'

/** Names are in lower case. */
export type ResponseHeaders = Readonly<Record<string, string>>

interface ApiSuccess<Answer> {
  ok: true
  /** The parsed body; null when the service sent none. */
  data: Answer
  status: number
  headers?: ResponseHeaders
}

export interface ApiFailure {
  ok: false
  /** The parsed error body; null when there is none. */
  data: unknown
  /** 0 when no answer came. */
  status: number
  headers?: ResponseHeaders
  problem: ApiProblem
}

/** What every call to the service resolves to. Failures never throw: the caller branches on `ok`. */
export type ApiResponse<Answer> = ApiSuccess<Answer> | ApiFailure
