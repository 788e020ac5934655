import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import '@/core/texts/app-i18n'
import { SystemSettingsPage } from './system-settings-page'

it('saves only the changed setting, and keeps a time zone and a timeout that the form would store differently', async () => {
  const settings = {
    default_time_zone: 'Mountain Time (US & Canada)',
    call_park_timeout: '10',
    extension_digits: 4,
    enable_intercom: false,
  }
  const get = async (address: string) => {
    const isSettings = address.split('?')[0]?.endsWith('/system-settings/')
    return { ok: true, status: 200, data: isSettings ? settings : { count: 0, next: null, results: [] } }
  }
  const patch = vi.fn(async (_path: string, body: unknown) => ({ ok: true, status: 200, data: body }))
  Object.assign(getLegacyApiClient().getHttpTransport(), { get, patch })
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={createMemoryRouter([{ path: '/', element: <SystemSettingsPage /> }])} />
    </QueryClientProvider>,
  )
  await userEvent.click(await screen.findByRole('switch', { name: 'Enable Intercom' }))
  await userEvent.click(screen.getByRole('button', { name: 'Save Changes' }))
  await waitFor(() => expect(patch).toHaveBeenCalled())
  expect(patch.mock.lastCall?.[1]).toEqual({ enable_intercom: true })
})
