import type { ApiResponse, FailedApiResponse } from './api-response'

/** Returns the body of a response, or throws the failed response. Queries and mutations need the exception. */
export function unwrapResponse<Body>(response: ApiResponse<Body>): Body {
  if (!response.ok) throw response
  return response.data
}

/** Returns whether a thrown value is a failed response, and not another error. */
export function isFailedApiResponse(thrown: unknown): thrown is FailedApiResponse {
  return typeof thrown === 'object' && thrown !== null && 'problem' in thrown
}
