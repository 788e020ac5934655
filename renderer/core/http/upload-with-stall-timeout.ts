/*
 * Replaces the total time limit of an upload with a timer that each progress event restarts. When
 * it runs out, it aborts the signal given to `send`, and the resulting failure is returned as a
 * timeout.
 */
import type { ApiResponse } from './api-response'
import type { RequestOptions } from './transport'

const STALL_TIMEOUT_MS = 30_000

/** Sends an upload without a total time limit. It times out if it makes no progress for a while. */
export async function uploadWithStallTimeout<Body>(
  options: RequestOptions | undefined,
  send: (options: RequestOptions) => Promise<ApiResponse<Body>>,
  stallTimeoutMs = STALL_TIMEOUT_MS,
): Promise<ApiResponse<Body>> {
  const stallController = new AbortController()
  let stallTimer: ReturnType<typeof setTimeout> | undefined
  const restartStallTimer = () => {
    clearTimeout(stallTimer)
    stallTimer = setTimeout(() => stallController.abort(), stallTimeoutMs)
  }
  // Started before sending, so an upload without any progress times out too.
  restartStallTimer()
  try {
    const response = await send({
      ...options,
      timeout: 0,
      signal: AbortSignal.any([stallController.signal, ...(options?.signal ? [options.signal] : [])]),
      onUploadProgress: progress => {
        restartStallTimer()
        options?.onUploadProgress?.(progress)
      },
    })
    // The caller's signal can abort the upload as well, so only the state of `stallController`
    // identifies a stall.
    return !response.ok && stallController.signal.aborted
      ? { ...response, problem: 'TIMEOUT_ERROR' }
      : response
  } finally {
    clearTimeout(stallTimer)
  }
}
