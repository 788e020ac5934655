import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { type UserSessionData, userSessionDataAtom } from '@/core/session/user-session-record'
import { hotelToastAdapter } from '@/hospitality/hotel-toasts'
import {
  HotelSettingsRoute,
  HotelsDashboardRoute,
  HotelsWakeupHistoryRoute,
  HotelsWakeupRoute,
} from './hotel-routes'
import { HotelsPageFrame } from './hotels-page-frame'

vi.mock('@/hospitality/hotel-settings-page', () => ({ HotelSettingsPage: () => <p>The page</p> }))
vi.mock('@/hospitality/wakeup-scheduler-page', () => ({ WakeupSchedulerPage: () => <p>The page</p> }))
vi.mock('@/hospitality/room-dashboard-page', () => ({ RoomDashboardPage: () => <p>The page</p> }))
vi.mock('@/hospitality/wakeup-history-page', () => ({ WakeupHistoryPage: () => <p>The page</p> }))

const get = vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get')

beforeEach(() => {
  get.mockResolvedValue({ ok: true, status: 200, data: { default_time_zone: 'Greenwich Mean Time (UK)' } })
})
afterEach(() => {
  queryClient.clear()
  getDefaultStore().set(userSessionDataAtom, {})
})

const USERS = {
  'a receptionist': { type: 'Portal Restricted' },
  'a manager': { type: 'Portal Unrestricted' },
  'an administrator': { type: 'Administrator' },
}

function openPage(path: string, user: keyof typeof USERS, industry_type = ' HOSPITALITY') {
  const session: Pick<UserSessionData, 'pbxId' | 'userRoles'> & { pbx: object } = {
    pbxId: 9,
    pbx: { id: 9, industry_type },
    userRoles: { roles: [{ name: 'person', ...USERS[user] }], is_staff: false, is_superuser: false },
  }
  localStorage.setItem('user-session-data', JSON.stringify(session))
  getDefaultStore().set(userSessionDataAtom, JSON.parse(JSON.stringify(session)))
  const router = createMemoryRouter(
    [
      {
        element: <HotelsPageFrame />,
        children: [
          { path: '/hotels', element: <HotelsDashboardRoute /> },
          { path: '/hotels/settings', element: <HotelSettingsRoute /> },
          { path: '/hotels/wakeup', element: <HotelsWakeupRoute /> },
          { path: '/hotels/wakeup-history', element: <HotelsWakeupHistoryRoute /> },
        ],
      },
      { path: '/calls', element: 'Calls' },
    ],
    { initialEntries: [path] },
  )
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  )
  return () => router.state.location.pathname
}

it.each([
  ['a receptionist', '/hotels/wakeup-history', '/hotels', ['Dashboard']],
  ['a manager', '/hotels/settings', '/hotels', ['Dashboard', 'Wake-Up Scheduling']],
  ['a manager', '/hotels/wakeup', '/hotels/wakeup', ['Dashboard', 'Wake-Up Scheduling']],
  [
    'an administrator',
    '/hotels/wakeup-history',
    '/hotels/wakeup-history',
    ['Dashboard', 'Settings', 'Wake-Up Scheduling', 'Wake-Up History'],
  ],
] as const)('sends %s who opens %s to %s', async (user, path, target, links) => {
  const getPath = openPage(path, user)
  await screen.findByText('The page')
  expect(getPath()).toBe(target)
  expect(screen.getAllByRole('link').map(link => link.textContent)).toEqual(links)
  expect(screen.getAllByRole('link', { current: 'page' })).toHaveLength(1)
})

it('redirects to the calls if the PBX is not a hotel', () => {
  expect(openPage('/hotels', 'an administrator', 'dental')()).toBe('/calls')
})

it('shows an error if the hotel has no time zone, except on the settings page', async () => {
  get.mockResolvedValue({ ok: true, status: 200, data: { default_time_zone: ' ' } })
  openPage('/hotels', 'an administrator')
  expect(await screen.findByText(/Could not load PBX timezone/)).toBeDefined()
  screen.getByRole('link', { name: 'Settings' }).click()
  expect(await screen.findByText('The page')).toBeDefined()
})

it('does not blame the settings of the hotel if they cannot be loaded', async () => {
  get.mockResolvedValue({ ok: false, status: 503, problem: 'SERVER_ERROR', data: null })
  openPage('/hotels', 'an administrator')
  expect(await screen.findByRole('button', { name: 'Try again' })).toBeDefined()
  expect(screen.queryByText(/Check system settings/)).toBeNull()
})

it('shows toasts for five seconds and with a close button by default', () => {
  const create = vi.spyOn(appToaster, 'create').mockReturnValue('id')
  hotelToastAdapter.create({ title: 'Room 12 is clean' })
  hotelToastAdapter.create({ title: 'Saved', duration: 1_000 })
  expect(create.mock.calls).toMatchObject([[{ duration: 5_000, closable: true }], [{ duration: 1_000 }]])
})
