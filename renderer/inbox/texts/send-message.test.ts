import { expect, it, vi } from 'vitest'
import { telemetry } from '@/core/analytics/tracker'
import * as crashReports from '@/core/logging/crash-reports'
import { getLegacyApiClient } from '@/core/session/service-client'
import { getApiFamilies } from '@/core/session/use-api'
import { sendMessage } from './send-message'

it.each([
  ['message_sent', { ok: true, status: 200, data: null }, { hasAttachment: false }],
  [
    'message_send_failed',
    { ok: false, status: 400, data: null, problem: 'CLIENT_ERROR' },
    { hasAttachment: false, reasonCode: 'CLIENT_ERROR', status: 400 },
  ],
])('reports the outcome of each text: %s', async (event, response, fields) => {
  Object.assign(getLegacyApiClient().getHttpTransport(), { post: async () => response })
  const track = vi.spyOn(telemetry, 'track')
  const setOutcome = vi.spyOn(crashReports, 'setSpanOutcome')
  expect(await sendMessage(getApiFamilies().messaging, { threadId: 55, body: 'Hello' })).toBe(response)
  expect(track).toHaveBeenLastCalledWith('msg', event, { ...fields, durationMs: expect.any(Number) })
  expect(setOutcome).toHaveBeenLastCalledWith(expect.anything(), response.ok)
})

it.each([
  ['a picture, because the line may be slow', new File(['x'], 'tooth.png')],
  ['a text, because the service may be slow', undefined],
])('sets no total time limit for %s', async (_case, file) => {
  const post = vi.fn(async () => ({ ok: true, status: 200, data: null }))
  Object.assign(getLegacyApiClient().getHttpTransport(), { post })
  await sendMessage(getApiFamilies().messaging, { threadId: 55, body: 'Hello', ...(file && { file }) })
  expect(post).toHaveBeenLastCalledWith(
    '/messages/',
    expect.any(FormData),
    expect.objectContaining({ timeout: 0 }),
  )
})
