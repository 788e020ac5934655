import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { deepEqual } from '@/core/formats/deep-equal'
import { noop } from '@/core/page/noop'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import '@/core/texts/app-i18n'
import { ExtensionPage } from './extension-page'

const list = (...results: object[]) => ({ count: results.length, next: null, results })
const responses: Record<string, unknown> = {
  '/extensions/': list(),
  '/locations/': list({ id: 3, name: 'Annex' }),
  '/phone-numbers/': list({ id: 1, name: 'Main', number: '+12025550101' }),
  '/playlists/': [{ id: 4, name: 'Jazz', type: 'list', track_count: 3, is_default: true }],
  '/system-settings/': {
    default_time_zone: 'America/Chicago',
    default_area_code: '212',
    default_caller_id: '+12025550101',
  },
  '/user-groups/': list({ id: 1, name: 'Everyone', auto_generated: true, users: [] }),
}
const get = async (address: string) => {
  const path = address.split('?')[0] ?? ''
  const data = Object.entries(responses).find(([end]) => path.endsWith(end))?.[1] ?? list()
  return { ok: true, status: 200, data }
}
const send = vi.fn(async (_path: string, body: unknown) => ({ ok: true, status: 200, data: body }))
Object.assign(getLegacyApiClient().getHttpTransport(), { get, patch: send, put: send })

afterEach(() => {
  queryClient.clear()
  send.mockClear()
})

/** Renames the extension in its form. Resolves to the sent fields that differ from the stored ones. */
async function rename(slug: string, fields: object): Promise<Record<string, unknown>> {
  const stored: Record<string, unknown> = { id: 9, number: '291', name: 'Ward', ...fields }
  responses['/extensions/9/'] = stored
  const userRoles = { is_staff: true, is_superuser: false, roles: [] }
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7, userRoles })
  const routes = [
    { path: '/:type/:extensionId', element: <ExtensionPage /> },
    { path: '*', element: null },
  ]
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={createMemoryRouter(routes, { initialEntries: [`/${slug}/9`] })} />
    </QueryClientProvider>,
  )
  const name = await screen.findByRole('textbox', { name: /^Name/ })
  await waitFor(() => expect(queryClient.isFetching()).toBe(0))
  await userEvent.type(name, ' 2{Enter}')
  await waitFor(() => expect(name.isConnected).toBe(false))
  expect(send).toHaveBeenCalledTimes(1)
  const sent = Object.entries(Object(send.mock.lastCall?.[1]))
  // Empty texts, `null`, 0 and `false` all mean that a setting is off.
  return Object.fromEntries(sent.filter(([field, value]) => !deepEqual(value || null, stored[field] || null)))
}

const LINE = {
  type: 'ExtensionLine',
  location: { id: 3 },
  assigned_profile: { id: 5, name: 'Ada' },
  outbound_external_callerid: '+12025550101',
}

it.each([
  ['line', { ...LINE, findme_delay: 20 }],
  ['ring-group', { type: 'ExtensionRingGroup', ring_strategy: 'Ring All', ring_group_members: [] }],
  ['call-queue', { type: 'ExtensionCallQueue', ring_strategy: 'ring-all', call_queue_members: [] }],
  ['conference-room', { type: 'ExtensionConferenceRoom', playlist: 4, participants_join_muted: 1 }],
  [
    'conference-room',
    { type: 'ExtensionConferenceRoom', playlist: 4, moderator_required: 1, moderator_pin: '1234' },
  ],
  ['virtual-fax', { type: 'ExtensionVirtualFaxMachine' }],
  ['shared-voicemail', { type: 'ExtensionSharedVoicemailBox', voicemail_password: '1234' }],
])('renames a %s without storing the defaults of new extensions', async (slug, fields) => {
  expect(await rename(slug, fields)).toEqual({ name: 'Ward 2' })
})

it('stores the default caller ID of the PBX if the one of a line is gone, as the form announces', async () => {
  const changes = await rename('line', { ...LINE, outbound_external_callerid: '+13105550199' })
  expect(changes).toEqual({ name: 'Ward 2', outbound_external_callerid: '2025550101' })
})

it('stores the entered values of a new ring group, also after a double click', async () => {
  const post = async (_path: string, body: object) => ({ ok: true, status: 201, data: { ...body, id: 12 } })
  Object.assign(getLegacyApiClient().getHttpTransport(), { post })
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
  const routes = [
    { path: '/forms/:type/:extensionId', element: <ExtensionPage /> },
    // The list is still loading when the second click follows.
    { path: '*', lazy: () => new Promise<object>(noop) },
  ]
  const router = createMemoryRouter(routes, { initialEntries: ['/forms/ring-group/new'] })
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  )
  const name = await screen.findByRole('textbox', { name: /^Name/ })
  await waitFor(() => expect(queryClient.isFetching()).toBe(0))
  await userEvent.clear(name)
  await userEvent.type(name, 'Night shift{Enter}')
  await waitFor(() => expect(router.state.navigation.state).toBe('loading'))
  await userEvent.click(screen.getByRole('button', { name: 'Create Ring Group' }))
  await waitFor(() => expect(queryClient.isMutating()).toBe(0))
  expect(send.mock.calls.map(([, body]) => body)).toMatchObject([{ name: 'Night shift' }])
})
