/*
 * Runs the real query and mutation code of the blocked numbers against a mocked HTTP transport.
 * The mocks read and change the `blocked` array, so a test can play the part of a colleague by
 * changing it directly. Each test renders a cell together with the confirmation dialog and works
 * through the menu as a user would. The query cache, the session and the dialogs are shared by the
 * whole app, so they are reset between tests.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import { queryClient } from '@/core/cache/query-client'
import { Logger } from '@/core/logging/logger'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { ConfirmModal } from '@/ui/dialog/confirm-modal'
import { closeAllModals } from '@/ui/dialog/modal-state'
import { watchOperationResults } from '@/ui/toast/operation-results'
import { ContactCell } from './contact-cell'

/** The blocked numbers that the mocked service stores, and the status of its responses. */
let blocked: { id: number; phone_number: { number: string } | null }[] = []
let status = 200
const transport = getLegacyApiClient().getHttpTransport()
/**
 * Cloning keeps the cached data separate from `blocked`, as with a real response. The problem is
 * SERVER_ERROR because `block` handles CLIENT_ERROR differently: it then reloads the list before
 * deciding whether blocking has failed.
 */
const createResponse = <Data,>(data: Data) =>
  status === 200
    ? { ok: true as const, status, data: structuredClone(data) }
    : { ok: false as const, status, data: null, problem: 'SERVER_ERROR' as const }
// Only requests for PBX 7, the one in the session, get the list.
vi.spyOn(transport, 'get').mockImplementation((async (path: string) =>
  createResponse({ results: path.includes('pbx_id=7') ? blocked : [] })) as never)
// The list nests the number in an object, but the response to blocking has it as a plain string,
// which `block` reads directly.
vi.spyOn(transport, 'post').mockImplementation((async (_path: string, body: { phone_number: string }) => {
  if (status === 200) blocked = [...blocked, { id: 9, phone_number: { number: body.phone_number } }]
  return createResponse({ id: 9, phone_number: body.phone_number })
}) as never)
/**
 * An unknown ID leads to a 404 whatever `status` is, which makes `unblock` reload the list and try
 * again with the current ID.
 */
const remove = vi.spyOn(transport, 'delete').mockImplementation((async (path: string) => {
  const exists = blocked.some(({ id }) => path === `/blocked-numbers/${id}/`)
  if (!exists) return { ok: false, status: 404, data: null, problem: 'CLIENT_ERROR' }
  blocked = blocked.filter(({ id }) => path !== `/blocked-numbers/${id}/`)
  return createResponse(null)
}) as never)

beforeEach(() => {
  for (const level of ['info', 'error'] as const) {
    vi.spyOn(Logger.prototype, level).mockImplementation(() => {})
  }
  blocked = [
    // An entry without a number must not break the rest of the list.
    { id: 2, phone_number: null },
    { id: 1, phone_number: { number: '+12025550147' } },
  ]
  status = 200
  // The query is disabled while the PBX ID is 0, so without a session the list would never load.
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
})
// Without clearing the cache, the next test would start with this test's list, which stays fresh
// for a day.
afterEach(() => {
  closeAllModals()
  queryClient.clear()
  getDefaultStore().set(userSessionDataAtom, {})
})

/**
 * The confirmation isn't part of the cell, so `ConfirmModal` is rendered next to it.
 */
const open = (number: string, isExtension = false) =>
  render(
    <QueryClientProvider client={queryClient}>
      <ContactCell title="Sita Rai" {...{ number, isExtension }} actionsLabel="More options for Sita Rai" />
      <ConfirmModal />
    </QueryClientProvider>,
  )
const press = (name: string) => userEvent.click(screen.getByRole('button', { name }))
const openMenu = async () => {
  await press('More options for Sita Rai')
  return screen.getAllByRole('menuitem').map(item => item.textContent)
}

// The number 1001 can't be blocked even if it isn't an extension, because it has fewer than five
// digits. The third number is written differently from the stored +12025550147 but has to match
// it.
it.each([
  ['1001', true, ['Call Number', 'Copy Number']],
  ['1001', false, ['Call Number', 'Message Number', 'Send Fax', 'Copy Number']],
  ['(202) 555-0147', false, ['Call Number', 'Message Number', 'Send Fax', 'Copy Number', 'Unblock Number']],
  ['202-555-0148', false, ['Call Number', 'Message Number', 'Send Fax', 'Copy Number', 'Block Number']],
])('offers the right actions for %s', async (number, isExtension, items) => {
  open(number, isExtension)
  // Until the list has loaded, a blocked number would be offered for blocking.
  await waitFor(() => expect(queryClient.isFetching()).toBe(0))
  expect(await openMenu()).toEqual(items)
})

it('blocks a number after a confirmation, and unblocks it even if its ID has changed', async () => {
  open('202-555-0148')
  await openMenu()
  await userEvent.click(screen.getByRole('menuitem', { name: 'Block Number' }))
  await userEvent.click(await screen.findByRole('button', { name: 'Block Number' }))
  // Opening the menu is repeated because the cached list changes only after the response to the
  // request.
  await waitFor(async () => expect(await openMenu()).toContain('Unblock Number'))

  // The stored IDs 2, 1 and 9 become 102, 101 and 109, but the cached entry still has 9. The first
  // deletion therefore gets a 404, and the second one uses 109 from the reloaded list, which
  // leaves 102 and 101.
  blocked = blocked.map(entry => ({ ...entry, id: entry.id + 100 }))
  await userEvent.click(screen.getByRole('menuitem', { name: 'Unblock Number' }))
  await waitFor(() => expect(blocked.map(({ id }) => id)).toEqual([102, 101]))
  expect(remove).toHaveBeenCalledTimes(2)
})

it('shows a number as blocked if a colleague blocked it first', async () => {
  const create = vi.spyOn(appToaster, 'create').mockReturnValue('')
  create.mockClear()
  open('202-555-0148')
  // The list has to be cached before the colleague's change, so that the menu still offers to
  // block the number.
  await waitFor(() => expect(queryClient.isFetching()).toBe(0))
  await openMenu()
  blocked = [...blocked, { id: 9, phone_number: { number: '+12025550148' } }]
  const errorResponse = { ok: false, status: 400, data: null, problem: 'CLIENT_ERROR' }
  vi.mocked(transport.post)
    .mockResolvedValueOnce(errorResponse as never)
    .mockResolvedValueOnce(errorResponse as never)
  await userEvent.click(screen.getByRole('menuitem', { name: 'Block Number' }))
  await userEvent.click(await screen.findByRole('button', { name: 'Block Number' }))
  await waitFor(async () => expect(await openMenu()).toContain('Unblock Number'))
  // `block` treats the rejection as a success, because the reloaded list contains the number.
  expect(create).not.toHaveBeenCalled()
})

it('shows an error if a number could not be blocked', async () => {
  const create = vi.spyOn(appToaster, 'create').mockReturnValue('')
  open('202-555-0148')
  await openMenu()
  status = 503
  await userEvent.click(screen.getByRole('menuitem', { name: 'Block Number' }))
  await userEvent.click(await screen.findByRole('button', { name: 'Block Number' }))
  const title = 'There was a problem blocking (202) 555-0148, please try again.'
  // The mutation is retried once after a delay before it fails, which can take longer than the
  // default timeout of `waitFor`.
  await waitFor(() => expect(create).toHaveBeenCalledWith(expect.objectContaining({ title })), {
    timeout: 5_000,
  })
})

it.each([
  ['Phone number copied to clipboard', () => {}],
  [
    'Unable to copy phone number',
    () => {
      throw new Error('refused')
    },
  ],
])('shows a toast after copying: %s', async (title, writeText) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.stubGlobal('vantri', { clipboard: { writeText } })
  const create = vi.spyOn(appToaster, 'create').mockReturnValue('')
  // Copying only emits an event. This watcher is what turns it into a toast.
  const stop = watchOperationResults()
  open('202-555-0148')
  await openMenu()
  await userEvent.click(screen.getByRole('menuitem', { name: 'Copy Number' }))
  await waitFor(() => expect(create).toHaveBeenLastCalledWith(expect.objectContaining({ title })))
  stop()
  vi.unstubAllGlobals()
})

it('updates the menu after another window blocked the number', async () => {
  open('202-555-0148')
  await waitFor(() => expect(queryClient.isFetching()).toBe(0))
  blocked = [...blocked, { id: 9, phone_number: { number: '+12025550148' } }]
  // Browsers send storage events only to other windows, so the test creates the event itself. It
  // invalidates the cached list, which would otherwise count as fresh for a day.
  window.dispatchEvent(new StorageEvent('storage', { key: 'blockedNumbers', storageArea: localStorage }))
  await waitFor(async () => expect(await openMenu()).toContain('Unblock Number'))
})
