import { QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import '@/core/texts/app-i18n'
import { ExtensionsPage } from '../extensions-page'

const line = (id: number) => ({
  id,
  uuid: `u${id}`,
  number: `${100 + id}`,
  name: `Desk ${id}`,
  type: 'ExtensionLine',
})
const system = { ...line(99), type: 'ExtensionSystem' }
const requests: URLSearchParams[] = []

beforeEach(() => {
  requests.length = 0
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(600)
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(1000)
  Object.assign(getLegacyApiClient().getHttpTransport(), {
    get: async (address: string) => {
      requests.push(new URLSearchParams(address.split('?')[1]))
      return { ok: true, status: 200, data: { count: 3, next: null, results: [line(1), line(2), system] } }
    },
  })
})
afterEach(() => queryClient.clear())

function openPage(address: string, flags: object = {}) {
  const roles = [{ name: 'admin', type: 'Administrator' }]
  const userRoles = { is_staff: false, is_superuser: false, roles, ...flags }
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7, userRoles })
  const router = createMemoryRouter([{ path: '/admin/extensions', element: <ExtensionsPage /> }], {
    initialEntries: [address],
  })
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  )
  return router
}
const button = (name: string) => screen.queryByRole('button', { name })

it.each([
  ['an administrator', {}, { add: false, checkboxCount: 0, statusFilter: 'active' }],
  ['staff', { is_staff: true }, { add: true, checkboxCount: 0, statusFilter: 'active' }],
  ['a superuser', { is_superuser: true }, { add: true, checkboxCount: 3, statusFilter: 'active' }],
])(
  'shows the lines to %s with the permitted actions',
  async (_who, flags, { add, checkboxCount, statusFilter }) => {
    openPage('/admin/extensions?view=lines', flags)
    await screen.findByText('Desk 2')
    expect(button('Add Line') !== null).toBe(add)
    expect(screen.queryAllByRole('checkbox')).toHaveLength(checkboxCount)
    expect(requests[0]?.get('status_filter')).toBe(statusFilter)
    expect(screen.queryByText('Desk 99')).toBeNull()
  },
)

it('deactivates a line and activates it again', async () => {
  const sent: unknown[] = []
  let active = true
  Object.assign(getLegacyApiClient().getHttpTransport(), {
    get: async () => ({
      ok: true,
      status: 200,
      data: { count: 1, next: null, results: [{ ...line(1), active }] },
    }),
    post: async (_address: string, body: { active: boolean }) => {
      sent.push(body)
      active = body.active
      return { ok: true, status: 200, data: {} }
    },
  })
  openPage('/admin/extensions?view=lines', { is_staff: true })
  await screen.findByText('Desk 1')
  for (const [menuItem, confirmButton] of [
    ['Deactivate', 'Set inactive'],
    ['Activate', 'Set active'],
  ] as const) {
    await userEvent.click(
      (await screen.findAllByRole('button', { name: /^Actions: / })).at(-1) as HTMLElement,
    )
    await userEvent.click(await screen.findByRole('menuitem', { name: menuItem }))
    await userEvent.click(await screen.findByRole('button', { name: confirmButton }))
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  }
  expect(sent).toEqual([{ active: false }, { active: true }])
})

it('deactivates the lines that the user has seen, even if the list changes while the dialog is open', async () => {
  let lines = [line(1), line(2)]
  const changed: string[] = []
  Object.assign(getLegacyApiClient().getHttpTransport(), {
    get: async () => ({ ok: true, status: 200, data: { count: 2, next: null, results: lines } }),
    post: async (address: string) => {
      changed.push(address)
      return { ok: true, status: 200, data: {} }
    },
  })
  openPage('/admin/extensions?view=lines', { is_staff: true })
  await screen.findByText('Desk 1')
  await userEvent.click(screen.getByRole('button', { name: 'Actions' }))
  await userEvent.click(await screen.findByRole('menuitem', { name: 'Deactivate All' }))
  lines = [line(2), line(3)]
  await act(() => queryClient.invalidateQueries())
  await screen.findByText('Desk 3')
  await userEvent.click(screen.getByRole('button', { name: 'Deactivate All' }))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(changed.map(address => address.match(/lines\/(\d+)/)?.[1])).toEqual(['1', '2'])
})

it('corrects an unknown view in the address, keeps the other parameters, and sorts each list in its own order', async () => {
  const router = openPage('/admin/extensions?view=foo&assignedUserFilter=3,4&assignedUserFilter[]=5')
  await screen.findByText('Desk 1')
  expect(router.state.location.search).toContain('view=lines')
  expect(requests[0]?.getAll('assigned_user_id')).toEqual(['3', '4', '5'])
  expect(requests[0]?.get('ordering')).toBe('name')

  // The users in the address don't filter the list of another PBX.
  act(() => getDefaultStore().set(userSessionDataAtom, session => ({ ...session, pbxId: 8 })))
  await waitFor(() => expect(requests.at(-1)?.get('pbx_id')).toBe('8'))
  expect(requests.at(-1)?.has('assigned_user_id')).toBe(false)

  await act(() => router.navigate('/admin/extensions?view=all'))
  await waitFor(() => expect(requests.at(-1)?.get('ordering')).toBe('-number'))
  expect(requests.at(-1)?.has('status_filter')).toBe(false)
  await userEvent.click(screen.getByRole('button', { name: 'Add' }))
  expect(screen.queryByText('Add Line')).toBeNull()
  expect(screen.getByText('Add Call Queue')).toBeTruthy()
})

it('offers only other lines as the replacement of a deleted line', async () => {
  openPage('/admin/extensions?view=all', { is_superuser: true })
  await userEvent.click(await screen.findByRole('button', { name: /Actions.*Desk 1$/ }))
  await userEvent.click(await screen.findByRole('menuitem', { name: 'Delete' }))
  await userEvent.click(await screen.findByRole('combobox', { name: 'Reassign references to' }))
  const options = await screen.findAllByRole('option')
  expect(options.map(({ textContent }) => textContent)).toEqual([
    'Delete without reassigning',
    '102 — Desk 2',
  ])
})
