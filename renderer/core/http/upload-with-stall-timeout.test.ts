import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ApiResponse } from './api-response'
import type { RequestOptions } from './transport'
import { uploadWithStallTimeout } from './upload-with-stall-timeout'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Starts an upload that stays pending until it is aborted. */
function open(options?: RequestOptions) {
  const sent: RequestOptions[] = []
  const answer = uploadWithStallTimeout(
    options,
    given =>
      new Promise<ApiResponse<never>>(resolve => {
        sent.push(given)
        given.signal?.addEventListener('abort', () =>
          resolve({ ok: false, data: null, status: 0, problem: 'CANCEL_ERROR' }),
        )
      }),
  )
  return {
    answer,
    move: (loaded: number) => sent[0]?.onUploadProgress?.({ loaded }),
    timeout: sent[0]?.timeout,
  }
}

it('has no total time limit, but times out 30 seconds after the last progress', async () => {
  const seen = vi.fn()
  const upload = open({ onUploadProgress: seen })
  const ended = vi.fn()
  void upload.answer.then(ended)
  for (let loaded = 1; loaded <= 10; loaded += 1) {
    await vi.advanceTimersByTimeAsync(29_000)
    upload.move(loaded)
  }
  expect(upload.timeout).toBe(0)
  expect(seen).toHaveBeenCalledTimes(10)
  await vi.advanceTimersByTimeAsync(29_000)
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1_000)
  expect(ended).toHaveBeenCalledWith(expect.objectContaining({ ok: false, problem: 'TIMEOUT_ERROR' }))
})

it('is aborted by the signal of the caller', async () => {
  const leaving = new AbortController()
  const { answer } = open({ signal: leaving.signal })
  leaving.abort()
  expect(await answer).toMatchObject({ problem: 'CANCEL_ERROR' })
  expect(vi.getTimerCount()).toBe(0)
})
