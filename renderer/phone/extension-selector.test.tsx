/*
 * Drives the line selector and the shared confirmation dialog by clicks, then checks the session,
 * the settings and the request paths passed to `put`. The HTTP methods and the check for calls in
 * other tabs are replaced. State lives in Jotai's default store, which outlives a rendered tree,
 * so it is filled before each render and reset after each test.
 */
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { RESET } from 'jotai/utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { appSettingsAtom, changeAppSettings } from '@/core/settings/stored-settings'
import { isAnyTabOnCall } from '@/telephony/calls/other-tabs'
import { ConfirmModal } from '@/ui/dialog/confirm-modal'
import { closeAllModals } from '@/ui/dialog/modal-state'
import { ExtensionSelector } from './extension-selector'

// The other exports keep their real code. By default no tab is on a call, so a test that needs one
// overrides a single answer.
vi.mock(import('@/telephony/calls/other-tabs'), async load => ({
  ...(await load()),
  isAnyTabOnCall: vi.fn(async () => false),
}))

const store = getDefaultStore()
const line = (id: number) => ({
  id,
  uuid: `${id}`,
  number: `10${id}`,
  name: `Line ${id}`,
  type: 'ExtensionLine',
})
/**
 * Assigned once to the shared transport and therefore reset, not recreated, before each test. The
 * reset also drops the response, so tests that expect a request set their own.
 */
const put = vi.fn()
Object.assign(getLegacyApiClient().getHttpTransport(), { put })
Object.assign(getGatewayTransport(), { patch: async () => ({ ok: true, status: 200, data: null }) })

beforeEach(() => {
  put.mockReset()
  store.set(userSessionDataAtom, {
    pbxId: 7,
    pbx: JSON.parse('{"id":7,"uuid":"pbx"}'),
    pbxExtensions: [line(1), line(2)],
    currentUserExtension: line(1),
    currentUserExtensions: { 7: line(1) },
  })
  changeAppSettings('webPhone', { isEnabled: true })
  render(
    <>
      <ExtensionSelector />
      <ConfirmModal />
    </>,
  )
})
afterEach(() =>
  act(() => {
    store.set(userSessionDataAtom, {})
    store.set(appSettingsAtom, RESET)
    closeAllModals()
  }),
)

const selectItem = async (name: RegExp) => {
  await userEvent.click(screen.getByRole('button', { name: /^Line/ }))
  await userEvent.click(screen.getByRole('menuitem', { name }))
}
const press = (name: string) => userEvent.click(screen.getByRole('button', { name }))
const findLine = () => store.get(userSessionDataAtom).currentUserExtension?.id
const findDialog = () => screen.queryByRole('dialog')

it('keeps the line if a call starts while the dialog is open', async () => {
  await selectItem(/Line 2/)
  await screen.findByRole('dialog')
  // Set after the dialog has appeared, so that the check that follows "Ok" is the one that learns
  // of the call.
  vi.mocked(isAnyTabOnCall).mockResolvedValueOnce(true)
  await press('Ok')
  await expect.poll(findDialog).toBeNull()
  expect(findLine()).toBe(1)
})

it.each([
  [204, null],
  [404, null],
  [403, 'Unable to update status'],
])(
  'turns the phone off even if the queue logout responds with %i, and shows errors',
  async (status, title) => {
    // 204 gives `ok: true`, while 404 and 403 give `ok: false`. Of the two failures, just 403 is
    // expected to show a heading.
    put.mockResolvedValue({ ok: status < 300, status, data: undefined })
    await selectItem(/Deactivate/)
    await expect.poll(findLine).toBeUndefined()
    expect(store.get(appSettingsAtom).webPhone.isEnabled).toBe(false)
    await expect.poll(() => screen.queryByRole('heading')?.textContent ?? null).toBe(title)
    expect(put.mock.calls.map(([path]) => path)).toEqual(['/app/v1/extensions/1/call-queues/log-out/'])
  },
)

it('leaves the queues of all PBXs when an agent turns the phone off', async () => {
  put.mockResolvedValue({ ok: true, status: 200, data: undefined })
  const otherPbx = { id: 8, uuid: 'other', features: { agent_statuses: true } }
  const otherLines = { count: 1, next: null, previous: null, results: [line(3)] }
  Object.assign(getLegacyApiClient().getHttpTransport(), {
    get: async (path: string) => ({
      ok: true,
      status: 200,
      data: path.includes('pbxes/8') ? otherPbx : otherLines,
    }),
  })
  act(() => {
    changeAppSettings('callCenter', { isEnabled: true })
    store.set(userSessionDataAtom, session => ({
      ...session,
      agentStatusesEnabled: true,
      currentUserExtensions: { 7: line(1), 8: line(3) },
    }))
  })
  await selectItem(/Deactivate/)
  await expect
    .poll(() => put.mock.calls.map(([path]) => path))
    .toEqual(['/app/v1/extensions/1/call-queues/log-out/', '/app/v1/extensions/3/call-queues/log-out/'])
})

it('requires a confirmation to switch the line, until the user turns that off', async () => {
  await selectItem(/Line 1/)
  expect(findDialog()).toBeNull()
  await selectItem(/Line 2/)
  expect((await screen.findByRole('dialog', { name: 'Unlink Device' })).textContent).toContain(
    'calls from Line 1.',
  )
  await userEvent.click(screen.getByRole('checkbox'))
  await press('Ok')
  await expect.poll(findLine).toBe(2)
  await expect.poll(findDialog).toBeNull()
  expect(put).not.toHaveBeenCalled()

  // An agent must not stay in the queue with the old line.
  put.mockResolvedValue({ ok: true, status: 200, data: undefined })
  act(() => {
    changeAppSettings('callCenter', { isEnabled: true })
    store.set(userSessionDataAtom, session => ({ ...session, agentStatusesEnabled: true }))
  })
  await selectItem(/Line 1/)
  await expect.poll(findLine).toBe(1)
  expect(put.mock.calls.map(([path]) => path)).toEqual(['/app/v1/extensions/2/call-queues/log-out/'])
})
