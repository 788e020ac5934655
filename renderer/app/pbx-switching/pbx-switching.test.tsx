/*
 * Drives the switching of the PBX as a user would, with the header, the link handler, the handler
 * of pending switches and the dialogs drawn together on a memory router. Requests are answered by
 * a replaced `get`, whose status and delay a test can set by the id of the PBX. The current PBX is
 * read from the default store, and tests also write to it to play a switch made elsewhere. Each
 * test starts signed in, with PBX 7 as the current one.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import type { ApiResponse } from '@/core/http/api-response'
import { Logger } from '@/core/logging/logger'
import { TAB_ID } from '@/core/page/tab-locks'
import type { Pbx } from '@/core/service/pbxes'
import { setAppSessionJwts } from '@/core/session/auth-state'
import { getLegacyApiClient } from '@/core/session/service-client'
import { protectUnsavedWork } from '@/core/session/unsaved-work'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { removeCall, upsertCall } from '@/telephony/calls/call-list'
import { ConfirmModal } from '@/ui/dialog/confirm-modal'
import { closeAllModals, setModalState } from '@/ui/dialog/modal-state'
import { Toasters } from '@/ui/toast/toasters'
import type { PhoneCall } from '../../../bridge/calls'
import { CallInProgressModal } from '../global-dialogs/call-in-progress-modal'
import { PbxHeaderSwitcher } from './pbx-header-switcher'
import { PbxQuerySwitch } from './pbx-query-switch'
import { PendingPbxSwitchHandler } from './pending-pbx-switch-handler'
import { executePbxSwitch } from './switch-pbx'

const DENTAL = { id: 7, name: 'Bright Smile Dental' }
const ORTHODONTICS = { id: 8, name: 'Müller Orthodontics' }
const HOTEL = { id: 9, name: 'Hotel Seeblick' }
const PBXS = [DENTAL, ORTHODONTICS, HOTEL]
const store = getDefaultStore()
const get = vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get')

/** Status codes and delays of the responses, by the id of the PBX. */
const statuses = new Map<number, number>()
/**
 * A test puts a promise here and resolves it when the response should arrive, so that something
 * else can happen in between.
 */
const delays = new Map<number, Promise<void>>()

beforeEach(() => {
  vi.spyOn(Logger.prototype, 'info').mockImplementation(() => {})
  vi.spyOn(Logger.prototype, 'error').mockImplementation(() => {})
  statuses.clear()
  delays.clear()
  get.mockClear()
  get.mockImplementation(async path => {
    // Paths other than that of a single known PBX find nothing here, and get status 200 without a
    // set delay.
    const pbx = PBXS.find(({ id }) => path === `/app/v1/pbxes/${id}/`)
    await (pbx && delays.get(pbx.id))
    return createResponse(pbx ?? {}, (pbx && statuses.get(pbx.id)) ?? 200)
  })
  setAppSessionJwts({ access_token: `.${btoa(JSON.stringify({ id: 1 }))}.`, refresh_token: 'r' })
  store.set(userSessionDataAtom, { pbxId: 7, pbx: DENTAL as Pbx })
})

afterEach(() => {
  // Toasts and open dialogs are kept outside the components, so they would otherwise carry over to
  // the next test.
  act(() => {
    appToaster.remove()
    closeAllModals()
  })
  setAppSessionJwts(undefined)
})

function createResponse<Body>(pbx: object, status: number): ApiResponse<Body> {
  if (status !== 200) return { ok: false, status, data: null, problem: 'SERVER_ERROR' }
  // One body serves both kinds of request: the fields of the PBX for a single one, and `results`
  // with the paging fields for a list.
  const data = { ...pbx, features: {}, count: PBXS.length, next: null, previous: null, results: PBXS }
  // The way through JSON gives each response objects of its own, so that no test can change the
  // constants above through it.
  return { ok: true, status, data: JSON.parse(JSON.stringify(data)) }
}

function renderPage(address = '/calls') {
  const page = (
    <>
      <PbxQuerySwitch />
      <PendingPbxSwitchHandler />
      <Toasters />
      <PbxHeaderSwitcher />
      <ConfirmModal />
      <CallInProgressModal />
    </>
  )
  // The same page is drawn for every path, so navigating changes the address without replacing the
  // components under test.
  const router = createMemoryRouter([{ path: '*', element: page }], { initialEntries: [address] })
  render(
    <QueryClientProvider client={new QueryClient()}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  )
  return router
}

const user = userEvent.setup()
const clickButton = async (name: string | RegExp) => user.click(await screen.findByRole('button', { name }))
const selectPbx = async (name: string) => {
  await clickButton(/^Switch PBX/)
  await user.click(await screen.findByRole('option', { name }))
}
const getPbxId = () => store.get(userSessionDataAtom).pbxId
const getToasts = () => screen.queryAllByRole('status').map(toast => toast.textContent)

it.each([
  [403, "Unable to Switch PBXYou don't have access to that PBX."],
  [500, 'Unable to Switch PBXSomething went wrong. Please try again.'],
])('shows an error if a switch fails with %i, and allows another one', async (status, notice) => {
  // Only the request for PBX 8 fails. Clearing the statuses further down lets the second attempt
  // succeed, which shows that a failure leaves nothing behind that blocks it.
  statuses.set(8, status)
  renderPage()
  await act(() => executePbxSwitch(ORTHODONTICS))
  await waitFor(() => expect(getToasts()).toEqual([notice]))
  expect(getPbxId()).toBe(7)

  statuses.clear()
  await act(() => executePbxSwitch(ORTHODONTICS))
  await waitFor(() => expect(getToasts()).toContain('PBX changed to:Müller Orthodontics'))
  expect(getPbxId()).toBe(8)
})

it('shows a message only for the last of several switches', async () => {
  renderPage()
  let finishFirst = () => {}
  // The response for PBX 8 is held back until the switch to PBX 9 is done. The first switch thus
  // finishes last, and must neither show its own toast nor an error.
  delays.set(8, new Promise(resolve => (finishFirst = resolve)))
  await act(async () => {
    const first = executePbxSwitch(ORTHODONTICS)
    await executePbxSwitch(HOTEL)
    finishFirst()
    await first
  })
  await waitFor(() => expect(getToasts()).toEqual(['PBX changed to:Hotel Seeblick']))
})

it('stays if the user selects the current PBX again while another one is loading', async () => {
  renderPage()
  let finishLoading = () => {}
  delays.set(8, new Promise(resolve => (finishLoading = resolve)))
  const change = executePbxSwitch(ORTHODONTICS)
  // Choosing the current PBX counts as a newer choice, although it loads nothing that changes the
  // session. The pending switch has to give way to it without a message.
  await selectPbx('Bright Smile Dental')
  await act(async () => {
    finishLoading()
    await change
  })
  expect(getPbxId()).toBe(7)
  expect(getToasts()).toEqual([])
})

it('does not switch during a call, even if it starts while the confirmation is open', async () => {
  const call = { callUuid: 'c-1' } as PhoneCall
  renderPage()
  await selectPbx('Müller Orthodontics')
  // The call begins when the question is already open, so only a check after the confirmation can
  // notice it.
  act(() => upsertCall(call))
  await clickButton('Ok')
  await clickButton('Dismiss')
  // The call is still going on, so this time the notice appears without a confirmation before it.
  await selectPbx('Müller Orthodontics')
  expect(await screen.findByRole('dialog', { name: 'Call in progress' })).toBeDefined()
  expect(getPbxId()).toBe(7)
  // The list of calls is shared by the tests, so a call that stayed in it would block the switches
  // of the later ones.
  act(() => removeCall(call.callUuid))
})

it('does not switch if a call starts while the other PBX is loading', async () => {
  renderPage()
  let finishLoading = () => {}
  delays.set(8, new Promise(resolve => (finishLoading = resolve)))
  await act(async () => {
    const change = executePbxSwitch(ORTHODONTICS)
    // Once the request is out, the checks before it have passed without a call. The call then
    // starts while the response is pending, which leaves it to a later check to stop the switch.
    await waitFor(() => expect(get.mock.calls.map(([path]) => path)).toContain('/app/v1/pbxes/8/'))
    upsertCall({ callUuid: 'c-1' } as PhoneCall)
    finishLoading()
    await change
  })
  expect(await screen.findByRole('dialog', { name: 'Call in progress' })).toBeDefined()
  act(() => removeCall('c-1'))
  expect(getPbxId()).toBe(7)
  // A switch that a call has stopped is no failure, so the dialog must not come with an error
  // toast.
  expect(getToasts().join()).not.toContain('Unable to Switch PBX')
})

it('asks before switching if another tab has unsaved changes, also after a link', async () => {
  // The name of the lock ends with the id of the tab that holds it, which tells the unsaved work
  // of another tab from that of this one.
  const held = [{ name: 'vantri-unsaved other-tab' }]
  const locks = { query: async () => ({ held }), request: async () => {} }
  Object.defineProperty(navigator, 'locks', { configurable: true, value: locks })
  // The property is set on the shared `navigator`, so it is removed even if the test fails
  // halfway.
  onTestFinished(() => void Reflect.deleteProperty(navigator, 'locks'))
  const router = renderPage()
  await selectPbx('Müller Orthodontics')
  await clickButton('Ok')
  await clickButton('Stay on page')
  await act(() => router.navigate('/faxes/14?pbx_id=8'))
  // A link leads to two questions here: first whether to switch, then whether to discard the
  // changes.
  await clickButton('Set PBX')
  expect(await screen.findByRole('alertdialog', { name: 'Unsaved changes' })).toBeDefined()
  expect(getPbxId()).toBe(7)
  await clickButton('Discard changes')
  await waitFor(() => expect(getPbxId()).toBe(8))
  expect(router.state.location.pathname).toBe('/faxes/14')

  // The form of this tab has asked when the user left it.
  held.pop()
  // `query` hands out this same array, so the next check finds the lock of this tab alone.
  held.push({ name: `vantri-unsaved ${TAB_ID}` })
  const stopProtection = protectUnsavedWork()
  await selectPbx('Hotel Seeblick')
  await clickButton('Ok')
  await waitFor(() => expect(getPbxId()).toBe(9))

  // A link can also open while this tab has a dialog with a new fax.
  await act(() => router.navigate('/calls?pbx_id=7'))
  // Unlike the choice in the header above, the link also asks about changes in this tab, because
  // `PbxQuerySwitch` counts unsaved work in any tab.
  await clickButton('Set PBX')
  await clickButton('Discard changes')
  await waitFor(() => expect(getPbxId()).toBe(7))
  stopProtection()
})

it('leaves an open record before switching, and again if the user goes back to it', async () => {
  const router = renderPage('/admin/switchboards/55?tab=a')
  await selectPbx('Müller Orthodontics')
  await clickButton('Ok')
  await waitFor(() => expect(getPbxId()).toBe(8))
  // The segment `55` marks the address as that of a record, so its list takes its place.
  expect(router.state.location).toMatchObject({ pathname: '/admin/switchboards', state: null })
  // Going back reaches the record of PBX 7 again, which has to be left a second time.
  await act(() => router.navigate(-1))
  await waitFor(() => expect(router.state.location.pathname).toBe('/admin/switchboards'))
  // Records 80 and 81 are opened after the switch and belong to the new PBX, so going back from
  // one to the other must not lead to the list.
  await act(() => router.navigate('/admin/switchboards/80'))
  await act(() => router.navigate('/admin/switchboards/81'))
  await act(() => router.navigate(-1))
  expect(router.state.location.pathname).toBe('/admin/switchboards/80')
})

it('leaves a record that was opened while the other PBX was loading', async () => {
  const router = renderPage('/voicemails')
  let finishLoading = () => {}
  delays.set(8, new Promise(resolve => (finishLoading = resolve)))
  await selectPbx('Müller Orthodontics')
  await clickButton('Ok')
  // The user moves on while PBX 8 is loading. What counts is the page at the time of the switch,
  // so `/call-analytics/5` is left for its list, and `/voicemails`, where the choice was made,
  // plays no part.
  await act(() => router.navigate('/call-analytics/5'))
  finishLoading()
  await waitFor(() => expect(getPbxId()).toBe(8))
  await waitFor(() => expect(router.state.location.pathname).toBe('/call-analytics'))
})

it('keeps the search on the calls page, except for ids of the old PBX', async () => {
  const router = renderPage('/calls/5?miss=1&u=3&t=900')
  await selectPbx('Müller Orthodontics')
  await clickButton('Ok')
  await waitFor(() => expect(getPbxId()).toBe(8))
  // The `5` in the path is dropped with the record. Of the search, `u` and `t` hold ids of the old
  // PBX and go, while `miss` stays.
  expect(router.state.location).toMatchObject({ pathname: '/calls', search: '?miss=1' })
})

it('leaves records and dialogs after a switch in another tab, but opens the page of a link', async () => {
  const router = renderPage('/faxes/12?page=3')
  // A failed switch in this tab must not affect the next one.
  statuses.set(8, 500)
  await act(() => executePbxSwitch(ORTHODONTICS))
  act(() => setModalState('callInProgressModal', { open: true }))
  await screen.findByRole('dialog', { name: 'Call in progress' })
  // Writing to the session directly changes the PBX without `executePbxSwitch`, as happens when
  // another tab makes the switch.
  act(() => store.set(userSessionDataAtom, { pbxId: 8, pbx: ORTHODONTICS as Pbx }))
  // Only the calls page keeps parameters, so `page=3` is gone along with the record.
  await waitFor(() => expect(router.state.location).toMatchObject({ pathname: '/faxes', search: '' }))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await act(() => router.navigate('/faxes/14?pbx_id=7'))
  await clickButton('Set PBX')
  await waitFor(() => expect(getPbxId()).toBe(7))
  // The page stored for the link takes precedence over the list, although its path contains a
  // number.
  expect(router.state.location.pathname).toBe('/faxes/14')
})

it('closes on Escape or when the same PBX is selected, and returns the focus', async () => {
  renderPage()
  const trigger = await screen.findByRole('button', { name: /^Switch PBX/ })
  // Enter picks the option that is active on opening, here the current PBX, so the popup closes
  // just as with Escape.
  for (const key of ['{Escape}', '{Enter}']) {
    await user.click(trigger)
    expect(await screen.findByRole('listbox', { name: 'Select PBX' })).toBeDefined()
    await user.keyboard(key)
    expect(screen.queryByRole('listbox')).toBeNull()
    expect(document.activeElement).toBe(trigger)
  }
  // Choosing the current PBX must not open a confirmation either.
  expect(screen.queryByRole('dialog')).toBeNull()
})

// The last value lies above 9007199254740991, the greatest integer up to which a number is exact,
// so it could turn into the id of another PBX.
it.each(['0', '-8', '8a', '', '9007199254740993'])('rejects a link with ?pbx_id=%s', async text => {
  const router = renderPage(`/calls?pbx_id=${text}&tab=a#top`)
  await waitFor(() => expect(getToasts()).toEqual([expect.stringContaining('Invalid PBX Link')]))
  // Only the PBX parameter is removed; the other parameter and the hash stay.
  expect(router.state.location).toMatchObject({ search: '?tab=a', hash: '#top' })
})

it('offers the PBX of a link, and warns if the user has no access to it', async () => {
  // PBX 7 is the current one already, so the link asks nothing and just loses its parameter.
  const router = renderPage('/calls?pbx_id=7')
  await waitFor(() => expect(router.state.location.search).toBe(''))
  statuses.set(9, 403)
  await act(() => router.navigate('/calls?pbx_id=9'))
  // The PBX is loaded before the question, so a refusal shows up as an error in its place.
  await waitFor(() => expect(getToasts()).toEqual([expect.stringContaining('Unable to Switch PBX')]))

  await act(() => router.navigate('/calls?pbx_id=8'))
  expect(await screen.findByText('Want to set your PBX to Müller Orthodontics?')).toBeDefined()
  await clickButton('Set PBX')
  await waitFor(() => expect(getPbxId()).toBe(8))

  // The linked page opens only after the switch.
  await act(() => router.navigate('/messaging?threadId=3006&pbx_id=7'))
  // The path has no number and stays, but `threadId` went when the link was handled. Cancelling
  // does not bring it back, since the full address was kept only for the switch.
  await clickButton('Cancel')
  expect(router.state.location).toMatchObject({ pathname: '/messaging', search: '' })
})

it('opens the page of a link without a question if its PBX has been selected meanwhile', async () => {
  let finishLoading = () => {}
  delays.set(8, new Promise(resolve => (finishLoading = resolve)))
  const router = renderPage('/faxes/14?pbx_id=8')
  // The session changes only after a request has gone out, so that the switch falls into the time
  // in which the link waits for its PBX.
  await waitFor(() => expect(get).toHaveBeenCalled())
  act(() => store.set(userSessionDataAtom, { pbxId: 8, pbx: ORTHODONTICS as Pbx }))
  await act(async () => finishLoading())
  // PBX 8 is current when the response arrives, so `offerSwitch` goes straight to the linked page
  // and never reaches the dialog.
  await waitFor(() => expect(router.state.location.pathname).toBe('/faxes/14'))
  expect(screen.queryByRole('dialog')).toBeNull()
})
