import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { Logger } from '@/core/logging/logger'
import { noop } from '@/core/page/noop'
import { setAppSessionJwts } from '@/core/session/auth-state'
import { forbiddenPbxIdAtom, selectPbxAndLoadSession } from '@/core/session/load-session'
import { getLegacyApiClient } from '@/core/session/service-client'
import { getApiFamilies } from '@/core/session/use-api'
import { type UserSessionData, userSessionDataAtom } from '@/core/session/user-session-record'
import { removeCall, upsertCall } from '@/telephony/calls/call-list'
import { RootProviders } from '../start/root-providers'
import { routeTable } from './route-table'

const createErrorResponse = (status: number) =>
  ({ ok: false, status, problem: 'CLIENT_ERROR', data: { message: 'No.' } }) as const
const get = vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get')

beforeAll(async () => {
  await Promise.all([
    import('../pbx-choice/select-pbx-page'),
    import('./signed-in-root'),
    import('@/history/calls-page'),
    import('@/history/call-details-route'),
    import('../hotels/hotels-page-frame'),
    import('../hotels/hotel-routes'),
  ])
})

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) {
    vi.spyOn(Logger.prototype, level).mockImplementation(() => {})
  }
  get.mockResolvedValue(createErrorResponse(500))
  setAppSessionJwts({ access_token: `x.${btoa(JSON.stringify({ id: 4 }))}.x`, refresh_token: 'r' })
})

afterEach(() => {
  getDefaultStore().set(userSessionDataAtom, {})
  getDefaultStore().set(forbiddenPbxIdAtom, undefined)
})

function openPage(address: string, session: UserSessionData) {
  getDefaultStore().set(userSessionDataAtom, session)
  const router = createMemoryRouter(routeTable, { initialEntries: [address] })
  render(
    <RootProviders>
      <RouterProvider router={router} />
    </RootProviders>,
  )
  return () => router.state.location.pathname + router.state.location.search
}

const pbx = (industry_type: string) => ({
  id: 7,
  uuid: 'p-7',
  name: 'Smile',
  features: {
    messaging_enabled: true,
    web_app_call_logs: true,
    call_analytics: true,
    agent_statuses: true,
    show_texting: true,
    is_selvane: false,
  },
  partner: null,
  company_country: 'US',
  billing_info: { plan_name: 'Plus' },
  industry_type,
})

const userRoles = { roles: [], is_staff: false, is_superuser: false }

it.each<[string, string, UserSessionData, string]>([
  ['no PBX', '/calls/5?tab=a', {}, '/select-pbx?returnUrl=%2Fcalls%2F5%3Ftab%3Da'],
  ['a practice', '/', { pbxId: 7, pbx: pbx('dental') }, '/calls'],
  ['a hotel', '/', { pbxId: 7, pbx: pbx(' Hospitality '), userRoles }, '/hotels'],
])('redirects a user with %s', async (_who, address, session, target) => {
  const getPath = openPage(address, session)
  await expect.poll(getPath).toBe(target)
})

it('opens the PBX selection for a user who was removed from the PBX, but not during a call', async () => {
  get.mockResolvedValue(createErrorResponse(403))
  const getPath = openPage('/calls', { pbxId: 7, pbx: pbx('dental') })
  const callUuid = 'c-1'
  act(() => upsertCall(Object.assign(Object.create(null), { callUuid, callSource: 'softphone' })))
  await act(() => selectPbxAndLoadSession(getApiFamilies(), 7).catch(noop))
  expect(getPath()).toBe('/calls')
  act(() => removeCall(callUuid))
  await expect.poll(getPath).toBe('/select-pbx?returnUrl=%2Fcalls')
})

it('keeps the address while the user is being signed out', async () => {
  const sessionUser = { id: 4, first_name: 'Anna', last_name: 'Bell' }
  const getPath = openPage('/calls', { pbxId: 7, pbx: pbx('dental'), sessionUser })
  await userEvent.click(await screen.findByRole('button', { name: 'Anna Bell' }))
  await userEvent.click(screen.getByRole('menuitem', { name: 'Log Out' }))
  expect(await screen.findByRole('status', { name: 'Loading' })).toBeDefined()
  expect(getPath()).toBe('/calls')
})

it('offers to retry or to select another PBX if the session fails to load', async () => {
  const getPath = openPage('/faxes/9', { pbxId: 7 })
  const tryAgain = await screen.findByRole('button', { name: 'Try again' })
  get.mockClear()
  await userEvent.click(tryAgain)
  expect(get.mock.calls.filter(([address]) => address.includes('/pbxes/7/'))).toHaveLength(1)
  await userEvent.click(await screen.findByRole('button', { name: 'Select your PBX' }))
  await expect.poll(getPath).toBe('/select-pbx?returnUrl=%2Ffaxes%2F9')
})
