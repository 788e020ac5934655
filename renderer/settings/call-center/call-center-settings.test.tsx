import { QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { getApiFamilies } from '@/core/session/use-api'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { isBeforeDoNotDisturbEnd, setDoNotDisturb } from '@/core/settings/do-not-disturb'
import { appSettingsAtom, changeAppSettings } from '@/core/settings/stored-settings'
import { ConfirmModal } from '@/ui/dialog/confirm-modal'
import { CallCenterSettings } from './call-center-settings'

const pbx = Object.assign(Object.create(null), { id: 7, uuid: 'pbx' })
const createRoles = (name: string, type = '') => ({
  roles: [{ name, type }],
  is_superuser: false,
  is_staff: false,
})
const store = getDefaultStore()
const sentBodies: unknown[] = []
let statuses = [
  { id: 'lunch', name: 'Lunch', description: 'Back in an hour', availability: 'Away' },
  { id: 'paper', name: 'Paperwork', description: '', availability: 'Online' },
]

const createResponse = (data: object) => ({ ok: true, status: 200, data })
Object.assign(getGatewayTransport(), {
  get: async () => createResponse({ items: statuses, total: statuses.length, limit: 100, offset: 0 }),
  post: async (_path: string, body: object) => createResponse({ id: sentBodies.push(body) }),
  patch: async (path: string, body: object) =>
    createResponse({ id: sentBodies.push([path.split('/').at(-1), body]) }),
  delete: async (path: string) => {
    statuses = statuses.filter(({ id }) => !path.endsWith(id))
    return createResponse({})
  },
})

beforeEach(() => {
  sentBodies.length = 0
  store.set(userSessionDataAtom, {
    pbxId: 7,
    pbx,
    agentStatusesEnabled: true,
    userRoles: createRoles('admin'),
  })
  changeAppSettings('callCenter', { isEnabled: true })
})
afterEach(() => {
  queryClient.clear()
  changeAppSettings('callCenter', { isEnabled: false })
})

function renderSettings() {
  const router = createMemoryRouter([{ path: '/', element: <CallCenterSettings /> }])
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
      <ConfirmModal />
    </QueryClientProvider>,
  )
}

const clickButton = async (name: string) => userEvent.click(await screen.findByRole('button', { name }))
const findField = (name: string) => screen.findByRole<HTMLInputElement>('textbox', { name })

it('ends do-not-disturb when agent mode starts, and shows the statuses only to administrators', async () => {
  changeAppSettings('callCenter', { isEnabled: false })
  setDoNotDisturb(0)
  renderSettings()
  expect(screen.queryByRole('button', { name: 'New Status' })).toBeNull()
  await userEvent.click(screen.getByRole('switch', { name: 'Enable Agent Mode' }))
  expect(isBeforeDoNotDisturbEnd(store.get(appSettingsAtom).webPhone.doNotDisturbTimestamp)).toBe(false)
  expect(screen.getByRole('button', { name: 'New Status' })).toBeDefined()
  act(() => store.set(userSessionDataAtom, session => ({ ...session, userRoles: createRoles('user') })))
  expect(screen.queryByRole('button', { name: 'New Status' })).toBeNull()
  const seniorRoles = createRoles('manager', 'Senior Administrator')
  act(() => store.set(userSessionDataAtom, session => ({ ...session, userRoles: seniorRoles })))
  expect(screen.getByRole('button', { name: 'New Status' })).toBeDefined()
})

it('turns agent mode off even if the service fails to log the agent out of the queues', async () => {
  const extension = Object.assign(Object.create(null), { id: 3, uuid: 'line' })
  store.set(userSessionDataAtom, session => ({ ...session, currentUserExtensions: { 7: extension } }))
  const logOut = vi.spyOn(getApiFamilies().queues, 'putQueueLogout')
  const toggle = () => userEvent.click(screen.getByRole('switch', { name: 'Enable Agent Mode' }))
  const getSetting = () => store.get(appSettingsAtom).callCenter
  renderSettings()
  logOut.mockResolvedValue({ ok: false, status: 403, data: null, problem: 'CLIENT_ERROR' })
  await toggle()
  await clickButton('OK')
  expect(getSetting()).toEqual({ isEnabled: false, mayStillBeInQueue: true })

  await toggle()
  logOut.mockResolvedValue({ ok: true, status: 204, data: undefined, headers: {} })
  await toggle()
  await waitFor(() => expect(getSetting()).toEqual({ isEnabled: false, mayStillBeInQueue: false }))
})

it('saves a status once it has a name and a description, and opens the next form without old values', async () => {
  renderSettings()
  await clickButton('Edit Status: Lunch')
  expect((await findField('Description')).value).toBe('Back in an hour')
  await clickButton('Cancel')

  await clickButton('New Status')
  expect((await findField('Status Name')).value).toBe('')
  await userEvent.type(await findField('Description'), 'With the team')
  await clickButton('Save')
  const name = await findField('Status Name')
  await waitFor(() => expect(document.activeElement).toBe(name))
  expect(sentBodies).toEqual([])
  await userEvent.keyboard('Meeting')
  await clickButton('Save')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(sentBodies).toEqual([{ name: 'Meeting', description: 'With the team', availability: 'Away' }])
})

it('sends only the changed fields of a status', async () => {
  renderSettings()
  await clickButton('Edit Status: Lunch')
  await userEvent.type(await findField('Description'), ' or two')
  await clickButton('Save')
  await waitFor(() => expect(sentBodies).toEqual([['lunch', { description: 'Back in an hour or two' }]]))
})

it('deletes a status, and keeps the focus in the list', async () => {
  renderSettings()
  await clickButton('Delete Status: Lunch')
  const dialog = await screen.findByRole('alertdialog')
  expect(within(dialog).getByText('Lunch').tagName).toBe('STRONG')
  await userEvent.click(within(dialog).getByRole('button', { name: 'Delete Status' }))
  await waitFor(() => expect(screen.queryByText('Lunch')).toBeNull())
  await waitFor(() =>
    expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Edit Status: Paperwork' })),
  )
})
