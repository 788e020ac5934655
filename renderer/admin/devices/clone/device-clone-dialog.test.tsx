/*
 * Runs the whole clone dialog against a faked HTTP transport, from the first validation error to
 * the created phone. The real queries, form and conversions are used, so the test covers how they
 * work together. It first submits without an address and then with a taken one, next changes the
 * owner, and finally saves with a free address.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import '@/core/texts/app-i18n'
import { DeviceCloneDialog } from './device-clone-dialog'

const line = (id: number, number: string, assigned_user_id: number) => ({
  id,
  number,
  name: '',
  assigned_user_id,
})
const key = (display_count: number, button_function: string, overrides: object = {}) => ({
  type: 'LineButton',
  display_count,
  button_function,
  ...overrides,
})
/**
 * Model 12 isn't among the loaded models, so the form preselects model 8. Key 9 lies beyond the
 * four keys of that model, and key 2 watches an extension that turns out to be deleted.
 */
const source = {
  id: 1,
  device_model: 12,
  station_label: 'Room 1',
  assigned_user: { id: 4, full_name: 'Ada Bakker' },
  primary_extension: { id: 70, number: '201' },
  buttons: [
    key(1, 'line', { extension: { id: 70 } }),
    key(2, 'presence', { extension: { id: 99 } }),
    key(3, 'parking_slot', { button_value: '5901', extension: { id: 70 } }),
    key(9, 'rollover'),
  ],
}

it('creates one phone with the keys that fit, once its MAC address is available', async () => {
  const responses: Record<string, unknown> = {
    '/devices/1/': source,
    '/device-models/': [{ id: 8, name: 'Small', dss_key_count: 4 }],
    '/extension-lines/': [line(70, '201', 4), line(71, '202', 4), line(72, '203', 5)],
    '/extensions/': [line(70, '201', 4), line(71, '202', 4), line(72, '203', 5)],
    '/v2/users/': [
      { id: 4, full_name: 'Ada Bakker' },
      { id: 5, full_name: 'Ben Cole' },
    ],
  }
  const get = async (address: string) => {
    if (address.includes('validate-mac-address')) {
      // Only the address ending in 0A is taken. It arrives here without the colons that the user
      // types.
      const isTaken = address.includes('02000000000A')
      return { ok: true, status: 200, data: { error: isTaken, message: 'Room 7 has this address.' } }
    }
    // The 404 is what marks extension 99 as deleted. Without this branch, the lookup below would
    // answer with a success that has no data.
    if (address.includes('/extensions/99/')) return { ok: false, status: 404, data: null }
    // Matches the end of the path without its query string. An unlisted path gets `undefined` as
    // data.
    const data = Object.entries(responses).find(([pathEnd]) => address.split('?')[0]?.endsWith(pathEnd))?.[1]
    return { ok: true, status: 200, data }
  }
  const post = vi.fn(async (_path: string, _body: unknown) => ({ ok: true, status: 201, data: { id: 2 } }))
  Object.assign(getLegacyApiClient().getHttpTransport(), { get, post })
  const callbacks = { onClose: vi.fn(), onSuccess: vi.fn(), onError: vi.fn() }
  const element = <DeviceCloneDialog isOpen pbxId={7} sourceDevice={source} {...callbacks} />
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={createMemoryRouter([{ path: '/', element }])} />
    </QueryClientProvider>,
  )
  const address = await screen.findByLabelText<HTMLInputElement>(/^MAC Address/)
  const user = userEvent.setup()
  await user.type(address, '{Enter}')
  await screen.findByText('MAC address is required')
  await user.type(address, '02:00:00:00:00:0A{Enter}')
  await screen.findByText('Room 7 has this address.')
  expect(post).not.toHaveBeenCalled()

  const label = screen.getByLabelText<HTMLInputElement>(/^Station Name/)
  expect(label.value).toBe('Ada Bakker - 201')
  await user.click(screen.getByLabelText(/^Assigned User/))
  await user.click(screen.getByRole('option', { name: 'Ben Cole' }))
  expect(label.value).toBe('Ben Cole - 203')
  // Replaces the final A by B. The second Enter must not create a second phone.
  await user.type(address, '{Backspace}B{Enter}{Enter}')
  await waitFor(() => expect(callbacks.onSuccess).toHaveBeenCalledExactlyOnceWith(2))
  expect(callbacks.onClose).toHaveBeenCalledOnce()
  const created = post.mock.calls.filter(([path]) => path.endsWith('/devices/')).map(([, body]) => body)
  // `toMatchObject` also compares the length of arrays, so this proves that there is exactly one
  // phone with exactly two keys.
  expect(created).toMatchObject([
    {
      device_model: 8,
      device_mac_address: '02000000000B',
      station_label: 'Ben Cole - 203',
      buttons: [
        { display_count: 1, button_function: 'line', extension: 72 },
        { display_count: 3, button_function: 'parking_slot', extension: 72 },
      ],
    },
  ])
})
