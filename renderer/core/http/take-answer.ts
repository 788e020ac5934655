import type { ApiFailure, ApiResponse } from './api-response'

/** For queries and mutations, which fail by an exception: the body of an answer, or the failure itself thrown. */
export function takeAnswer<Answer>(answer: ApiResponse<Answer>): Answer {
  if (!answer.ok) throw answer
  return answer.data
}

/** Tells such a failure from a fault of the program. */
export function isApiFailure(thrown: unknown): thrown is ApiFailure {
  return typeof thrown === 'object' && thrown !== null && 'problem' in thrown
}
