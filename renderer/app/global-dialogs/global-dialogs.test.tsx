import { QueryClientProvider } from '@tanstack/react-query'
import { act, render, renderHook, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getAuthState, setAppSessionJwts } from '@/core/session/auth-state'
import { getLegacyApiClient } from '@/core/session/service-client'
import { canShowSessionExpiredDialog, setSessionExpired } from '@/core/session/session-expiry'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { useSpeedDials } from '@/core/settings/speed-dials'
import { getTrackedLinesAndLots } from '@/core/settings/tracked-lines-and-lots'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { setModalState } from '@/ui/dialog/modal-state'
import { GlobalDialogs } from './global-dialogs'

const PBX = 7

// On a busy machine, loading the dialogs takes longer than a test waits for them.
beforeAll(async () => {
  await Promise.all([
    import('./new-parking-lot-modal'),
    import('./new-extension-subscription-modal'),
    import('./new-speed-dial-modal'),
  ])
})

beforeEach(() => getDefaultStore().set(userSessionDataAtom, { pbxId: PBX }))
afterEach(() => {
  queryClient.clear()
  getDefaultStore().set(userSessionDataAtom, {})
})

const renderDialogs = () =>
  render(
    <QueryClientProvider client={queryClient}>
      <GlobalDialogs />
    </QueryClientProvider>,
  )
const openDialog = (key: 'callInProgressModal' | 'parkingModal' | 'extensionModal' | 'speedDialModal') =>
  act(() => setModalState(key, { open: true }))
const clickButton = (name: string) => userEvent.click(screen.getByRole('button', { name }))
const waitUntilClosed = () => expect.poll(() => screen.queryByRole('dialog')).toBeNull()

it('shows that a call must end first, until it is closed by button or Escape', async () => {
  renderDialogs()
  openDialog('callInProgressModal')
  await screen.findByRole('dialog', {
    name: 'Call in progress',
    description: /^Please end your current call/,
  })
  await clickButton('Dismiss')
  await waitUntilClosed()
  openDialog('callInProgressModal')
  await screen.findByRole('dialog')
  await userEvent.keyboard('{Escape}')
  await waitUntilClosed()
})

it('adds parking lots that are not watched yet, with a custom or the default label', async () => {
  renderDialogs()
  openDialog('parkingModal')
  await userEvent.click(await screen.findByRole('combobox', { name: 'Parking Spot' }))
  expect(screen.getAllByRole('option').map(option => option.textContent)).toEqual(
    [3, 4, 5, 6, 7, 8, 9, 10].map(number => `Parking ${number}`),
  )
  await userEvent.click(screen.getByRole('option', { name: 'Parking 5' }))
  await userEvent.type(screen.getByRole('textbox', { name: 'Label' }), 'Dr. Hart{Enter}')
  await waitUntilClosed()
  openDialog('parkingModal')
  await screen.findByRole('dialog')
  await clickButton('Save')
  expect(getTrackedLinesAndLots(PBX).parkingLots.slice(0, 2)).toEqual([
    { id: 5, label: 'Dr. Hart', defaultLabel: 'Parking 5', targetNumber: '5905' },
    { id: 1, label: 'Parking 1', defaultLabel: 'Parking 1', targetNumber: '5901' },
  ])
  expect(getTrackedLinesAndLots(PBX).parkingLots.map(lot => lot.id)).toEqual([5, 1, 2, 3])
})

it('adds no extension, and shows an error, if the extensions fail to load', async () => {
  vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get').mockResolvedValue({
    ok: false,
    status: 503,
  } as never)
  renderDialogs()
  openDialog('extensionModal')
  await screen.findByRole('button', { name: 'Try again' })
  await clickButton('Save')
  expect(screen.getByRole('dialog')).toBeDefined()
  await clickButton('Cancel')
  await waitUntilClosed()
})

it('offers the extensions of colleagues that are not watched yet, sorted by name', async () => {
  const lines = ['Zoë', 'Ben', 'Ann'].map((name, index) => ({
    id: index,
    uuid: name,
    number: `10${index}`,
    name,
  }))
  vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get').mockResolvedValue({
    ok: true,
    status: 200,
    data: { count: 3, next: null, previous: null, results: lines },
  })
  renderDialogs()
  for (const _ of ['Ann', 'Ben']) {
    openDialog('extensionModal')
    await screen.findByText(/ - 10/)
    await clickButton('Save')
    await waitUntilClosed()
  }
  openDialog('extensionModal')
  const field = await screen.findByRole('combobox', { name: 'Extension' })
  expect(field.textContent).toBe('Zoë - 100')
  await clickButton('Cancel')
  expect(getTrackedLinesAndLots(PBX).extensions).toEqual([
    { id: 2, uuid: 'Ann', number: '102', name: 'Ann' },
    { id: 1, uuid: 'Ben', number: '101', name: 'Ben' },
  ])
})

it('adds a speed dial with name and number, and edits one without moving it', async () => {
  getDefaultStore().set(userSessionDataAtom, { pbxId: PBX, sessionUser: { id: 1 } })
  const { result } = renderHook(useSpeedDials)
  const speedDials = () => [...result.current.values()].map(({ label, number }) => [label, number])
  const label = () => screen.getByRole('textbox', { name: 'Contact Name' })
  const number = () => screen.getByRole('textbox', { name: 'Number' })
  renderDialogs()
  for (const [name, typed] of [
    ['Laboratory', '+442079460958'],
    ['Taxi', '2025550188'],
  ] as const) {
    openDialog('speedDialModal')
    await screen.findByRole('dialog', { name: 'Add Speed Dial' })
    await clickButton('Save')
    expect(document.activeElement).toBe(number())
    await userEvent.keyboard(typed)
    await clickButton('Save')
    expect(document.activeElement).toBe(label())
    await userEvent.keyboard(name)
    await clickButton('Save')
    await waitUntilClosed()
  }
  const [first] = result.current.values()
  act(() => setModalState('speedDialModal', { open: true, ...(first && { speedDial: first }) }))
  await screen.findByRole('dialog', { name: 'Edit Speed Dial' })
  await userEvent.type(label(), ' London')
  await clickButton('Save')
  await waitUntilClosed()
  expect(speedDials()).toEqual([
    ['Laboratory London', '+44 20 7946 0958'],
    ['Taxi', '(202) 555-0188'],
  ])
})

it('covers the page after the session expired, until the same user signs in from another tab', async () => {
  const createTokenPair = (id: number, refresh_token: string) => ({
    access_token: `x.${btoa(JSON.stringify({ id }))}.x`,
    refresh_token,
  })
  const storeTokensInOtherTab = (appSessionJwts?: object) => {
    localStorage.setItem('authData', JSON.stringify({ appSessionJwts }))
    act(() => void window.dispatchEvent(new StorageEvent('storage', { key: 'authData' })))
  }
  setAppSessionJwts(createTokenPair(4, 'old'))
  const { unmount } = renderDialogs()
  expect(canShowSessionExpiredDialog()).toBe(true)
  act(() => setSessionExpired(true))
  const name = 'Your session has expired'
  const dialog = await screen.findByRole('alertdialog', { name, description: /Sign in again/ })
  // The user may be typing, and must not press the button by accident.
  expect(document.activeElement).toBe(dialog)
  await userEvent.keyboard('{Escape}')
  storeTokensInOtherTab()
  storeTokensInOtherTab(createTokenPair(5, 'another user'))
  expect(screen.getByRole('alertdialog').dataset.state).toBe('open')
  storeTokensInOtherTab(createTokenPair(4, 'new'))
  await expect.poll(() => screen.queryByRole('alertdialog')).toBeNull()
  expect(getAuthState().appSessionJwts?.refresh_token).toBe('new')
  unmount()
  expect(canShowSessionExpiredDialog()).toBe(false)
})

it('closes all dialogs when it unmounts', async () => {
  const { unmount } = renderDialogs()
  act(() => openConfirmationDialog({ getTexts: () => ({ message: 'Delete it?', confirmText: 'Delete' }) }))
  await screen.findByRole('dialog')
  unmount()
  renderDialogs()
  expect(screen.queryByRole('dialog')).toBeNull()
})
