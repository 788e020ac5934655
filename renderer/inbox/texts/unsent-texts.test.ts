import { act, renderHook } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import { getLegacyApiClient } from '@/core/session/service-client'
import { discardText, sendText, useUnsentTexts } from './unsent-texts'

const canCloseSilently = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }))

it('makes the browser ask before the page closes while a failed text can’t be stored', async () => {
  // The tests run without IndexedDB.
  vi.spyOn(console, 'warn').mockReturnValue()
  const get = async () => ({ ok: true, status: 200, data: { results: [] } })
  const post = async () => ({ ok: false, status: 400, data: null, problem: 'CLIENT_ERROR' })
  Object.assign(getLegacyApiClient().getHttpTransport(), { get, post })
  const { result } = renderHook(() => useUnsentTexts(5))
  await act(() => sendText(7, { threadId: 5, body: 'Are you coming?' }))
  const [text] = result.current
  expect(text?.status).toBe('failed')
  expect(canCloseSilently()).toBe(false)
  await act(async () => text && discardText(text))
  expect(result.current).toEqual([])
  expect(canCloseSilently()).toBe(true)
})
