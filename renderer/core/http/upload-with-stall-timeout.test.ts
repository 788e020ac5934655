/*
 * Runs `uploadWithStallTimeout` with fake timers and a `send` that ends only by an abort.
 * `startUpload` returns the pending response together with a way to report progress through the
 * options that `send` received.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ApiResponse } from './api-response'
import type { RequestOptions } from './transport'
import { uploadWithStallTimeout } from './upload-with-stall-timeout'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Starts an upload that stays pending until it is aborted. */
function startUpload(options?: RequestOptions) {
  const sent: RequestOptions[] = []
  const response = uploadWithStallTimeout(
    options,
    requestOptions =>
      new Promise<ApiResponse<never>>(resolve => {
        sent.push(requestOptions)
        requestOptions.signal?.addEventListener('abort', () =>
          resolve({ ok: false, data: null, status: 0, problem: 'CANCEL_ERROR' }),
        )
      }),
  )
  // `send` is called synchronously, before the first await of the upload, so `sent[0]` is already
  // there.
  return {
    response,
    reportProgress: (loaded: number) => sent[0]?.onUploadProgress?.({ loaded }),
    timeout: sent[0]?.timeout,
  }
}

it('has no total time limit, but times out 30 seconds after the last progress', async () => {
  const onUploadProgress = vi.fn()
  const upload = startUpload({ onUploadProgress })
  const handleResponse = vi.fn()
  void upload.response.then(handleResponse)
  for (let loaded = 1; loaded <= 10; loaded += 1) {
    // Ten steps make 290 seconds in all, but each progress restarts the timer one second before
    // its 30 seconds are over.
    await vi.advanceTimersByTimeAsync(29_000)
    upload.reportProgress(loaded)
  }
  expect(upload.timeout).toBe(0)
  expect(onUploadProgress).toHaveBeenCalledTimes(10)
  await vi.advanceTimersByTimeAsync(29_000)
  expect(handleResponse).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1_000)
  expect(handleResponse).toHaveBeenCalledWith(
    expect.objectContaining({ ok: false, problem: 'TIMEOUT_ERROR' }),
  )
})

it('is aborted by the signal of the caller', async () => {
  const controller = new AbortController()
  const { response } = startUpload({ signal: controller.signal })
  controller.abort()
  expect(await response).toMatchObject({ problem: 'CANCEL_ERROR' })
  // A timer left over here would mean that the stall timer outlives its upload.
  expect(vi.getTimerCount()).toBe(0)
})
