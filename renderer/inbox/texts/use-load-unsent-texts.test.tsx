import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { MemoryRouter, useLocation } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import { getLegacyApiClient } from '@/core/session/service-client'
import { setSessionExpired } from '@/core/session/session-expiry'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { Toasters } from '@/ui/toast/toasters'
import { discardText, sendText, unsentTextsAtom } from './unsent-texts'
import { useLoadUnsentTexts } from './use-load-unsent-texts'

function Page() {
  useLoadUnsentTexts()
  const { pathname, search } = useLocation()
  return <output aria-label="address">{pathname + search}</output>
}

let rejection: { status: number; problem: string; data: unknown }
const sendRejectedText = (threadId: number, contactName: string) =>
  act(() => sendText(7, { threadId, contactName, body: 'Are you coming?' }))
const getNotices = () => screen.queryAllByRole('status', { name: /^Message failed/ })
/** Waits until the only notice contains this text, or until there is none. */
const waitForNotice = (text?: string) =>
  waitFor(() =>
    expect(getNotices().map(notice => notice.textContent)).toEqual(
      text ? [expect.stringContaining(text)] : [],
    ),
  )
const press = (name: string) => userEvent.click(screen.getByRole('button', { name }))

beforeEach(async () => {
  // The tests run without IndexedDB.
  vi.spyOn(console, 'warn').mockReturnValue()
  const get = async () => ({ ok: true, status: 200, data: { results: [] } })
  const post = async () => ({ ok: false, ...rejection })
  Object.assign(getLegacyApiClient().getHttpTransport(), { get, post })
  rejection = { status: 400, problem: 'CLIENT_ERROR', data: null }
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
  render(
    <MemoryRouter>
      <Page />
      <Toasters />
    </MemoryRouter>,
  )
})
afterEach(async () => {
  for (const text of getDefaultStore().get(unsentTextsAtom)) await act(() => discardText(text))
  act(() => appToaster.remove())
})

it('leads to one thread at a time after several texts have failed', async () => {
  await sendRejectedText(1, 'Omar')
  await waitForNotice('Omar')
  await sendRejectedText(2, 'Nora')
  rejection.data = { message: 'This patient has opted out.' }
  await sendRejectedText(3, 'Ana')
  await waitForNotice('Ana\nThis patient has opted out.')
  await press('Open Message')
  await waitFor(() =>
    expect(screen.getByLabelText('address').textContent).toBe('/messaging?threadId=3&pbx_id=7'),
  )
  await waitForNotice('Nora')
  await press('Close')
  await waitForNotice('Omar')
  const omarsText = getDefaultStore()
    .get(unsentTextsAtom)
    .find(({ threadId }) => threadId === 1)
  await act(async () => omarsText && discardText(omarsText))
  await waitForNotice()
})

it('leads to the PBX of the text, while the user is signed in', async () => {
  await sendRejectedText(1, 'Omar')
  act(() => getDefaultStore().set(userSessionDataAtom, { pbxId: 8 }))
  await waitForNotice('Omar')
  act(() => setSessionExpired(true))
  await waitForNotice()
  act(() => setSessionExpired(false))
  await waitForNotice('Omar')
  await press('Open Message')
  expect(screen.getByLabelText('address').textContent).toBe('/messaging?threadId=1&pbx_id=7')
})
