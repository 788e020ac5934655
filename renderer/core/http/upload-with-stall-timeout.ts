import type { ApiResponse } from './api-response'
import type { RequestOptions } from './transport'

const LONGEST_STANDSTILL_MS = 30_000

/** Sends an upload without a total time limit. It is only aborted if it makes no progress for a while. */
export async function uploadWithStallTimeout<Answer>(
  options: RequestOptions | undefined,
  send: (options: RequestOptions) => Promise<ApiResponse<Answer>>,
  longestStandstillMs = LONGEST_STANDSTILL_MS,
): Promise<ApiResponse<Answer>> {
  const standstill = new AbortController()
  let ending: ReturnType<typeof setTimeout> | undefined
  const wait = () => {
    clearTimeout(ending)
    ending = setTimeout(() => standstill.abort(), longestStandstillMs)
  }
  wait()
  try {
    const answer = await send({
      ...options,
      timeout: 0,
      signal: AbortSignal.any([standstill.signal, ...(options?.signal ? [options.signal] : [])]),
      onUploadProgress: progress => {
        wait()
        options?.onUploadProgress?.(progress)
      },
    })
    return !answer.ok && standstill.signal.aborted ? { ...answer, problem: 'TIMEOUT_ERROR' } : answer
  } finally {
    clearTimeout(ending)
  }
}
