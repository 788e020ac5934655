import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { noop } from '@/core/page/noop'
import { getLegacyApiClient } from '@/core/session/service-client'
import { hasUnsavedWorkAtom } from '@/core/session/unsaved-work'
import { MassEditDevicesDialog } from './mass-edit-dialog'

it.each([
  ['Save 2 devices', 'bulk-reload-config'],
  ['Save & Reboot', 'bulk-reload-config-and-reboot'],
])('"%s" sends the request %s for the edited phones', async (button, endpoint) => {
  const transport = getLegacyApiClient().getHttpTransport()
  const respondOk = async () => ({ ok: true, status: 200, data: {} }) as never
  vi.spyOn(transport, 'patch').mockImplementation(respondOk)
  const post = vi.spyOn(transport, 'post').mockClear().mockImplementation(respondOk)
  const onDone = vi.fn()
  const dialog = <MassEditDevicesDialog pbxId={7} open ids={[5, 6]} onClose={noop} onDone={onDone} />
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={createMemoryRouter([{ path: '/', element: dialog }])} />
    </QueryClientProvider>,
  )
  const user = userEvent.setup()
  await user.click(await screen.findByRole('combobox', { name: 'Jitter' }))
  await user.click(await screen.findByRole('option', { name: 'Low' }))
  expect(getDefaultStore().get(hasUnsavedWorkAtom)).toBe(true)
  await user.click(screen.getByRole('button', { name: button }))
  await waitFor(() => expect(onDone).toHaveBeenCalledOnce())
  const reloadPaths = post.mock.calls.map(([path]) => path).filter(path => path.includes('reload'))
  expect(reloadPaths).toEqual([`/app/v1/pbxes/7/devices/${endpoint}/`])
})
