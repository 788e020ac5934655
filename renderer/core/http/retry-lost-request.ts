// Completes changes and deletions of existing records whose response was lost.
import type { ApiResponse } from './api-response'
import { retry } from './retry'
import type { RequestOptions } from './transport'

const DELETED_STATUSES = [404, 410]
const CONFIRMATION_TIMEOUT_MS = 10_000

/**
 * Sends a change and returns the response. If that is lost, `findSaved` reads the record again, and returns it if it
 * has the new values. Otherwise the request is repeated, so it must set the same values every time.
 */
export function sendChangeAndRetryIfLost<Saved>(
  send: () => Promise<ApiResponse<Saved>>,
  findSaved: () => Promise<Saved | undefined>,
): Promise<ApiResponse<Saved>> {
  return completeLostRequest(send, async () => {
    const saved = await findSaved()
    return saved === undefined ? send() : { ok: true, status: 200, data: saved }
  })
}

/**
 * Sends a request that sets the same values every time, and returns the response. If that is lost, the request is
 * repeated.
 */
export function sendAndRepeatIfLost<Body>(
  send: () => Promise<ApiResponse<Body>>,
): Promise<ApiResponse<Body>> {
  return completeLostRequest(send, send)
}

/**
 * Deletes one record and returns the response. If that is lost, the request is repeated. A record that no longer exists
 * by then was deleted by the first request.
 */
export function sendDeletionAndRetryIfLost(
  send: (options?: RequestOptions) => Promise<ApiResponse<unknown>>,
): Promise<ApiResponse<unknown>> {
  return completeLostRequest(send, async () => {
    const repeated = await send({ timeout: CONFIRMATION_TIMEOUT_MS })
    return DELETED_STATUSES.includes(repeated.status)
      ? { ok: true, status: repeated.status, data: null }
      : repeated
  })
}

/** Returns whether a record has the values that were sent to change it. False if it doesn't contain one of them. */
export function matchesSentValues(record: unknown, sent: unknown): boolean {
  if (isEmpty(sent)) return isEmpty(record)
  if (sent instanceof FormData) return matchesSentValues(record, Object.fromEntries(sent))
  if (Array.isArray(sent)) {
    const values = Array.isArray(record) ? record : []
    return (
      values.length === sent.length && sent.every((value, index) => matchesSentValues(values[index], value))
    )
  }
  const fields = toFields(record)
  if (typeof sent === 'object') {
    const changed = Object.entries(toFields(sent))
    return changed.length > 0 && changed.every(([name, value]) => matchesSentValues(fields[name], value))
  }
  // Instead of some ids, the service returns the records. It doesn't distinguish `true` from 1.
  return toText(fields.id ?? record) === toText(sent)
}

/**
 * Sends a request. If its response is lost, returns that of `complete`, which is tried up to three times. If these
 * responses are lost too, the result is a failure with the problem `UNCONFIRMED`.
 */
async function completeLostRequest<Body>(
  send: () => Promise<ApiResponse<Body>>,
  complete: () => Promise<ApiResponse<Body>>,
): Promise<ApiResponse<Body>> {
  const wasOnline = navigator.onLine
  const response = await send()
  if (!wasOnline || response.ok || !isResponseLost(response)) return response
  try {
    return await retry(async () => {
      const completed = await complete()
      if (isResponseLost(completed)) throw completed
      return completed
    })
  } catch {
    return { ...response, problem: 'UNCONFIRMED' }
  }
}

function isResponseLost(response: ApiResponse<unknown>): boolean {
  return !response.ok && response.status === 0 && response.problem !== 'CANCEL_ERROR'
}

function isEmpty(value: unknown): boolean {
  return value === undefined || value === null || value === '' || (Array.isArray(value) && value.length === 0)
}

function toFields(value: unknown): Record<string, unknown> {
  return typeof value === 'object' && value !== null ? { ...value } : {}
}

function toText(value: unknown): string {
  return String(typeof value === 'boolean' ? Number(value) : value)
}
