import type { ApiResponse } from './api-response'

/** For queries and mutations, which fail by an exception: the body of an answer, or the failure itself thrown. */
export function takeAnswer<Answer>(answer: ApiResponse<Answer>): Answer {
  if (!answer.ok) throw answer
  return answer.data
}
