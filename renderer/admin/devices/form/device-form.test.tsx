import { QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import type { Device, DeviceButton } from '@/core/service/devices'
import { getLegacyApiClient } from '@/core/session/service-client'
import '@/core/texts/app-i18n'
import { createStoredDevice } from '../../../../local-service/records/desk-phones/seed-devices'
import { DeviceForm } from './device-form'

const PBX = 7
const WITH_PAGES = { id: 12, name: 'Pages', pages: 3, buttons_per_page: 9, sidecar_supported: true }
const responses: Record<string, unknown> = {}
const send = vi.fn(async (_path: string, body: unknown) => ({ ok: true, status: 200, data: body }))

beforeEach(() => {
  send.mockClear()
  queryClient.clear()
  Object.assign(responses, {
    '/device-models/': [WITH_PAGES],
    '/extension-lines/': [{ id: 70, number: '201', name: '', assigned_user_id: 4 }],
    '/extensions/': [],
    '/shared-voicemail-box/': [],
    '/directories/': [{ id: 1, name: 'Everybody' }],
    '/v2/users/': [{ id: 4, full_name: 'Ada Bakker' }],
    '/system-settings/': { default_time_zone: 'America/Chicago' },
  })
  const get = async (address: string) => {
    if (address.includes('validate-mac-address')) {
      const isTaken = address.includes('02000000000A')
      return { ok: true, status: 200, data: { error: isTaken, message: 'Room 7 has this address.' } }
    }
    const data = await Object.entries(responses).find(([end]) => address.split('?')[0]?.endsWith(end))?.[1]
    return { ok: true, status: 200, data }
  }
  Object.assign(getLegacyApiClient().getHttpTransport(), { get, post: send, patch: send })
})

function createForm(device?: Device) {
  const element = <DeviceForm pbxId={PBX} isStaff {...(device && { device })} />
  const router = createMemoryRouter([{ path: '*', element }])
  return (
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
    </QueryClientProvider>
  )
}

function createKey(display_count: number, button_function: string, extension: number): DeviceButton {
  return {
    type: 'LineButton',
    display_count,
    button_function,
    button_value: String(extension),
    extension,
  }
}

/** Creates a stored phone with pages of keys and a sidecar. */
function createDevice(fields: Partial<Device>): Device {
  const { pbx_id: _pbx, user_id: _user, ...stored } = createStoredDevice(1, PBX, 'Room 1')
  return {
    ...stored,
    device_model: WITH_PAGES.id,
    assigned_user: { id: 4, full_name: 'Ada Bakker' },
    primary_extension: { id: 70, number: '201' },
    line_button_count: 27,
    sidecar_enabled: true,
    ...fields,
  }
}

/** The request after the station name of that phone was changed, and nothing else. */
const RENAMED = { station_label: 'Room 1b', name: 'Room 1b', has_new_config: false }

async function selectOption(field: RegExp, option: string): Promise<void> {
  await userEvent.click(await screen.findByLabelText(field))
  await userEvent.click((await screen.findAllByRole('option', { name: option }))[0] ?? document.body)
}

it('keeps the pages, keys and line of a phone unless the user changes them, even before the models have loaded', async () => {
  let resolveModels = (_models: unknown) => {}
  responses['/device-models/'] = new Promise(resolve => (resolveModels = resolve))
  const presenceKey = { type: 'LineButton', display_count: 20, button_function: 'presence' } as const
  const device = createDevice({ pages: 3, buttons: [{ ...presenceKey, extension: { id: 72 } }] })
  // A colleague changed the line and a key after the phone was loaded.
  responses[`/devices/${device.id}/`] = {
    ...device,
    primary_extension: { id: 73, number: '204' },
    buttons: [{ ...presenceKey, extension: { id: 71 } }],
  }
  render(createForm(device))
  const user = userEvent.setup()
  const label = await screen.findByLabelText(/^Station Name/)
  const errorResponse = {
    ok: false,
    status: 400,
    problem: 'CLIENT_ERROR',
    data: { jitter: ['Not on this network.'] },
  }
  send.mockResolvedValueOnce(errorResponse)
  await user.type(label, 'b{Enter}')
  // The section with the rejected field was collapsed.
  await screen.findByText('Not on this network.')
  expect(screen.getByRole('button', { name: 'Advanced', expanded: true })).toBeTruthy()
  await user.type(label, '{Enter}')
  await waitFor(() => expect(send).toHaveBeenCalledTimes(3))
  expect(send.mock.calls[1]?.[1]).toEqual(RENAMED)
  resolveModels([WITH_PAGES])
  expect(await screen.findByText('(3 pages x 9 keys = 27 total)')).toBeTruthy()
  await user.click(screen.getByLabelText(/^Sidecar Enabled/))
  await user.click(await screen.findByRole('option', { name: 'No' }))
  await user.type(label, '{Enter}')
  await waitFor(() => expect(send).toHaveBeenCalledTimes(5))
  expect(send.mock.calls[3]?.[1]).toMatchObject({
    sidecar_enabled: false,
    buttons: [
      { type: 'LineButton', display_count: 1, button_function: 'line', extension: 73, button_value: '73' },
      { ...presenceKey, extension: 71, button_value: '71' },
    ],
  })
})

it('changes one key, and keeps a key of a colleague and those that the editor does not know or show', async () => {
  const door: DeviceButton = {
    type: 'LineButton',
    display_count: 2,
    button_function: 'speed_dial',
    button_value: '101',
    speed_dial_value: '101',
    button_label: 'Door',
    extension: 70,
  }
  const intercom = createKey(4, 'intercom', 70)
  // The catalog lacks the number of keys on the sidecar.
  const sidecarKey: DeviceButton = { ...createKey(1, 'presence', 72), type: 'SidecarButton' }
  // The extension was deleted. The user can't correct a hidden key, so it must not prevent saving.
  const brokenKey: DeviceButton = { type: 'SidecarButton', display_count: 2, button_function: 'presence' }
  const keyOnThirdPage = createKey(20, 'presence', 73)
  // The form shows only the first page if the number of pages is 0.
  const device = createDevice({
    pages: 0,
    buttons: [door, intercom, keyOnThirdPage, sidecarKey, brokenKey],
  })
  const keyOfColleague = createKey(3, 'presence', 71)
  responses[`/devices/${device.id}/`] = { ...device, buttons: [...device.buttons, keyOfColleague] }
  render(createForm(device))
  await userEvent.type(await screen.findByLabelText('Label 2'), ' 1')
  await userEvent.click(screen.getByRole('button', { name: 'Save' }))
  await waitFor(() => expect(send).toHaveBeenCalledTimes(2))
  expect(send.mock.calls[0]?.[1]).toEqual({
    has_new_config: false,
    buttons: [
      createKey(1, 'line', 70),
      { ...door, button_label: 'Door 1' },
      keyOfColleague,
      intercom,
      keyOnThirdPage,
      sidecarKey,
    ],
  })
})

it('keeps all keys of a phone without pages that is replaced by a model with pages', async () => {
  responses['/device-models/'] = [WITH_PAGES, { id: 13, name: 'Long', dss_key_count: 29 }]
  const buttons = [createKey(1, 'line', 70), createKey(12, 'presence', 71)]
  const device = createDevice({
    device_model: 13,
    line_button_count: 29,
    pages: 0,
    sidecar_enabled: false,
    buttons,
  })
  responses[`/devices/${device.id}/`] = device
  render(createForm(device))
  await selectOption(/^Model/, 'Pages')
  await userEvent.click(screen.getByRole('button', { name: 'Save' }))
  await waitFor(() => expect(send).toHaveBeenCalledTimes(2))
  expect(send.mock.calls[0]?.[1]).toMatchObject({ device_model: WITH_PAGES.id, pages: 2, buttons })
})

it('changes no Wi-Fi or pages when the user selects another model and then the stored one again', async () => {
  responses['/device-models/'] = [
    { ...WITH_PAGES, supports_wifi: true },
    { id: 13, name: 'Cable', dss_key_count: 4 },
    { id: 49, name: 'AX83H', dss_key_count: 4, supports_wifi: true },
  ]
  const { unmount } = render(createForm(createDevice({ pages: 3, wifi_enabled: true })))
  for (const name of ['Cable', 'AX83H', 'Pages']) await selectOption(/^Model/, name)
  await userEvent.type(screen.getByLabelText(/^Station Name/), 'b{Enter}')
  await waitFor(() => expect(send).toHaveBeenCalledTimes(2))
  expect(send.mock.calls[0]?.[1]).toEqual(RENAMED)
  unmount()

  // A phone that replaces one without a cable has a cable.
  const device = createDevice({ device_model: 49, wifi_enabled: true })
  responses[`/devices/${device.id}/`] = device
  render(createForm(device))
  await selectOption(/^Model/, 'Pages')
  await userEvent.click(screen.getByRole('button', { name: 'Save' }))
  await waitFor(() => expect(send).toHaveBeenCalledTimes(4))
  expect(send.mock.calls[2]?.[1]).toMatchObject({ device_model: WITH_PAGES.id, wifi_enabled: false })
})

it('renames a phone without a directory, whose model lacks the stored sidecar, and changes nothing else', async () => {
  responses['/device-models/'] = [{ ...WITH_PAGES, sidecar_supported: false }]
  render(createForm(createDevice({ corporate_directory: null })))
  await screen.findByText(/keys = \d+ total/)
  await waitFor(() => expect(queryClient.isFetching()).toBe(0))
  await userEvent.type(screen.getByLabelText(/^Station Name/), 'b{Enter}')
  await waitFor(() => expect(send).toHaveBeenCalledTimes(2))
  expect(send.mock.calls[0]?.[1]).toEqual(RENAMED)
})

it('shows what prevents saving, and adds one phone once its MAC address is available', async () => {
  render(createForm())
  const user = userEvent.setup()
  await selectOption(/^Model/, 'Pages')
  const address = screen.getByLabelText<HTMLInputElement>(/^MAC Address/)
  await user.type(address, '{Enter}')
  await screen.findByText('MAC address is required')
  await selectOption(/^Assigned User/, 'Ada Bakker')
  await user.type(address, '02:00:00:00:00:0A{Enter}')
  await screen.findByText('Room 7 has this address.')
  expect(send).not.toHaveBeenCalled()

  await user.type(address, '{Backspace}B')
  await user.click(screen.getByRole('button', { name: 'Advanced' }))
  await selectOption(/^Server Group Host/, 'Secondary')
  await screen.findByText(/\(TLS\) is not compatible/)
  await user.type(address, '{Enter}')
  expect(send).not.toHaveBeenCalled()
  await selectOption(/^Server Group Host/, 'Primary')
  await user.type(address, '{Enter}{Enter}')
  await waitFor(() => expect(send).toHaveBeenCalledTimes(2))
  expect(send.mock.calls.map(([path]) => path.split('/').at(-2))).toEqual(['devices', 'bulk-reload-config'])
  expect(send.mock.calls[0]?.[1]).toMatchObject({
    assigned_user: 4,
    device_mac_address: '02000000000B',
    station_label: 'Ada Bakker - 201',
    time_zone: 'Central Time (US & Canada)',
    pages: 1,
  })
})

it('does not save when Enter selects an option', async () => {
  render(createForm())
  const user = userEvent.setup()
  await selectOption(/^Model/, 'Pages')
  await user.type(screen.getByLabelText(/^MAC Address/), '02:00:00:00:00:0B')
  await selectOption(/^Assigned User/, 'Ada Bakker')
  await user.click(screen.getByLabelText(/^Time Zone/))
  await user.keyboard('alas{Enter}')
  await waitFor(() => expect(screen.getByLabelText(/^Time Zone/).textContent).toBe('Alaska'))
  expect(send).not.toHaveBeenCalled()
})
