import { act, renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { afterEach, expect, it, vi } from 'vitest'
import { noop } from '@/core/page/noop'
import { getLegacyApiClient } from '@/core/session/service-client'
import { storeIndexedDbRecord } from '@/core/storage/indexed-db-records'
import { discardText, sendText, useUnsentTexts } from './unsent-texts'

const records = vi.hoisted(() => new Map<string, unknown>())
vi.mock('@/core/storage/indexed-db-records', () => ({
  RecordDatabaseName: {},
  loadIndexedDbRecords: async () => [...records.values()],
  storeIndexedDbRecord: vi.fn(async (_kind: string, id: string, record: unknown) => records.set(id, record)),
  deleteIndexedDbRecord: async (_kind: string, id: string) => records.delete(id),
  updateIndexedDbRecords: async (_kind: string, change: (record: unknown) => unknown) => {
    for (const [id, record] of records) records.set(id, change(record))
  },
}))

afterEach(() => void vi.useRealTimers())

const getNoMessages = async () => ({ ok: true, status: 200, data: { results: [] } })
const canCloseSilently = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }))

it('makes the browser ask before the page closes while a failed text can’t be stored', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.mocked(storeIndexedDbRecord).mockRejectedValueOnce(new Error('The disk is full.'))
  const post = async () => ({ ok: false, status: 400, data: null, problem: 'CLIENT_ERROR' })
  Object.assign(getLegacyApiClient().getHttpTransport(), { get: getNoMessages, post })
  const { result } = renderHook(() => useUnsentTexts(5))
  await act(() => sendText(7, { threadId: 5, body: 'Are you coming?' }))
  const [text] = result.current
  expect(text?.status).toBe('failed')
  expect(canCloseSilently()).toBe(false)
  await act(async () => text && discardText(text))
  expect(result.current).toEqual([])
  expect(canCloseSilently()).toBe(true)
})

it('sends a text again half a minute after a request without a response, even if the page is often reloaded', async () => {
  vi.useFakeTimers()
  const getNoResponse = () => new Promise(noop)
  const post = vi.fn(getNoResponse)
  let closePage = noop
  const reloadPage = async () => {
    closePage()
    vi.resetModules()
    const { getLegacyApiClient } = await import('@/core/session/service-client')
    const transport = getLegacyApiClient().getHttpTransport()
    Object.assign(transport, { get: getNoMessages, post })
    closePage = () => void Object.assign(transport, { get: getNoResponse, post: getNoResponse })
    return import('./unsent-texts')
  }
  void (await reloadPage()).sendText(7, { threadId: 5, body: 'Are you coming?' })
  for (const requestCount of [1, 1, 1, 2]) {
    await vi.advanceTimersByTimeAsync(10_000)
    expect(post).toHaveBeenCalledTimes(requestCount)
    const { listUnsentTexts, resendText, unsentTextsAtom } = await reloadPage()
    await listUnsentTexts()
    const [text] = getDefaultStore().get(unsentTextsAtom)
    if (text) void resendText(7, text)
  }
  closePage()
})
