import { QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { expect, it } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import type { UserRoles } from '@/core/service/users'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { AdminOverlay } from './admin-overlay'
import { getAdminReturnTo, setAdminReturnTo } from './admin-return'

function signIn(type: string, rest: Partial<UserRoles> = {}) {
  const userRoles = { roles: [{ name: 'user', type }], is_staff: false, is_superuser: false, ...rest }
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7, userRoles })
}

async function openAdmin(url: string) {
  const page = { path: '*', element: <input aria-label="Search" /> }
  const router = createMemoryRouter(
    [
      { path: 'admin', element: <AdminOverlay />, children: [{ index: true, element: null }, page] },
      { path: '*', element: null },
    ],
    { initialEntries: [url] },
  )
  await act(async () =>
    render(
      <QueryClientProvider client={queryClient}>
        <RouterProvider router={router} />
      </QueryClientProvider>,
    ),
  )
  const getPath = () => router.state.location.pathname + router.state.location.search
  return { router, getPath }
}

it.each([
  ['a senior', 'Senior Administrator', {}, '/admin/users/12', '/admin/users/12'],
  ['an administrator without the senior level', 'Administrator', {}, '/admin/users', '/admin/devices'],
  ['staff by flag alone', 'Portal Limited', { is_staff: true }, '/admin/pbx-settings', '/admin/pbx-settings'],
  ['a user without any section', 'Portal Limited', {}, '/admin/devices', '/'],
  [
    'a user whose role is only named after administrators',
    '',
    { roles: [{ name: 'pbx_admin', type: 'Portal Limited' }] },
    '/admin',
    '/',
  ],
])('sends %s to a page that they may open', async (_who, type, rest, url, expectedPath) => {
  signIn(type, rest)
  expect((await openAdmin(url)).getPath()).toBe(expectedPath)
})

it('reopens the last section, and leaves it when the user loses access', async () => {
  signIn('Senior Administrator')
  const { router, getPath } = await openAdmin('/admin/user-groups/7/edit')
  await act(() => router.navigate('/admin'))
  expect(getPath()).toBe('/admin/user-groups')
  act(() => signIn('Administrator'))
  expect(getPath()).toBe('/admin/devices')
})

it('returns to the previous page on Escape, unless a field has the focus', async () => {
  signIn('Administrator')
  setAdminReturnTo('/calls', '?search=555')
  const { getPath } = await openAdmin('/admin/devices')
  await userEvent.click(screen.getByRole('textbox', { name: 'Search' }))
  await userEvent.keyboard('{Escape}')
  expect(getPath()).toBe('/admin/devices')
  act(() => screen.getByRole('link', { name: 'Devices' }).focus())
  await userEvent.keyboard('{Escape}')
  expect(getPath()).toBe('/calls?search=555')
})

it('returns to no record of another PBX, and to no page of another user', () => {
  const store = getDefaultStore()
  store.set(userSessionDataAtom, { pbxId: 7, sessionUser: { id: '1' } })
  setAdminReturnTo('/calls/501', '?search=555&u=12')
  expect(getAdminReturnTo()).toBe('/calls/501?search=555&u=12')
  store.set(userSessionDataAtom, { pbxId: 8, sessionUser: { id: '1' } })
  expect(getAdminReturnTo()).toBe('/calls?search=555')
  store.set(userSessionDataAtom, { pbxId: 7, sessionUser: { id: '2' } })
  expect(getAdminReturnTo()).toBe('/')
})
