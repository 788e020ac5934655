/*
 * Checks the two conversions behind copying a phone: its settings, then its keys. Both tests call
 * the functions directly with fixed data, without rendering or requests. The settings test starts
 * from a source with many features switched on and varies the target model. The key test also runs
 * `toDeviceButtons`, because the first step leaves some keys without an extension and only the
 * second one fills or drops them.
 */
import { expect, it } from 'vitest'
import type { Device, DeviceButton } from '@/core/service/devices'
import type { DeviceModel } from '../device-queries'
import { toDeviceButtons } from '../key-layout'
import { toClonedDeviceSettings, toClonedPhoneKeys } from './cloned-device'

/**
 * The mixed separators and the spaces around the label must be gone from the result.
 */
const VALUES = {
  device_mac_address: '02:15:65-0a.0b 0c',
  station_label: ' Room 2 ',
  assigned_user: 4,
  primary_extension: 70,
}
/**
 * Its optional features are on and its model differs from `MODEL`, so a setting copied without a
 * check would show up in the draft.
 */
const SOURCE: Device = {
  id: 1,
  device_model: 42,
  device_mac_address: '001565000001',
  station_label: 'Room 1',
  name: 'Room 1',
  assigned_user: null,
  primary_extension: null,
  corporate_directory: 6,
  source: 'customer',
  warranty_expires_at: '2027-01-01',
  time_zone: 'Hawaii',
  dst_enable: false,
  transport: 'UDP',
  jitter: 'high',
  server_group_host: 'secondary',
  allow_provision_retrieval: false,
  has_new_config: true,
  sidecar_enabled: true,
  nat_method: true,
  pages: 3,
  line_button_count: 27,
  wifi_enabled: true,
  wifi_network_ssid: 'Lakeside',
  acoustic_shield_enabled: true,
  desired_firmware_version: '84.86.0.15',
  self_reported_firmware_version: null,
  self_reported_model: null,
  last_provisioned_time: null,
  last_provisioned_from: null,
  created_at: '2026-01-01T00:00:00Z',
  buttons: [],
}
const MODEL: DeviceModel = {
  id: 8,
  name: 'Small',
  manufacturer_id: 1,
  manufacturer_name: 'Orvane',
  dss_key_count: 4,
  sidecar_supported: false,
  supports_wifi: false,
  supports_acoustic_shield: false,
  supports_nat: false,
}

it('copies only the settings that the new model supports', () => {
  const draft = toClonedDeviceSettings(VALUES, SOURCE, MODEL)
  expect(draft).toEqual({
    device_model: 8,
    device_mac_address: '0215650a0b0c',
    station_label: 'Room 2',
    assigned_user: 4,
    primary_extension_id: 70,
    has_new_config: false,
    transport: 'UDP',
    jitter: 'high',
    allow_provision_retrieval: false,
    corporate_directory: 6,
    time_zone: 'Hawaii',
    dst_enable: false,
    server_group_host: 'secondary',
    sidecar_enabled: false,
    nat_method: false,
    acoustic_shield_enabled: false,
    wifi_enabled: false,
    pages: 0,
  })
  // The source has 3 pages, but the copy gets no more than the 2 of the model.
  expect(toClonedDeviceSettings(VALUES, SOURCE, { ...MODEL, pages: 2 }).pages).toBe(2)
  // Key 12 doesn't fit on a first page of 9 keys, so 2 of the 3 possible pages are needed.
  const lastKey: DeviceButton = { type: 'LineButton', display_count: 12, button_function: 'presence' }
  const withoutPages = { ...SOURCE, pages: 0, buttons: [lastKey] }
  const withPages = { ...MODEL, pages: 3, buttons_per_page: 9 }
  expect(toClonedDeviceSettings(VALUES, withoutPages, withPages).pages).toBe(2)
  // The desired firmware is copied only if both phones have the same model, here 42.
  expect(toClonedDeviceSettings(VALUES, SOURCE, { ...MODEL, id: 42 })).toMatchObject({
    desired_firmware_version: '84.86.0.15',
  })
  // Only the name marks this model as having nothing but Wi-Fi. Wi-Fi must then be on, although
  // the source has it off and `supports_wifi` is false.
  expect(
    toClonedDeviceSettings(VALUES, { ...SOURCE, wifi_enabled: false }, { ...MODEL, name: 'AX 83H' })
      .wifi_enabled,
  ).toBe(true)
})

it('copies the keys that still have their extension, and moves those of the line to the new one', () => {
  const createKey = (button_function: string, extension: number | null, button_value: string | null = null) =>
    ({ type: 'LineButton', display_count: 2, button_function, extension, button_value }) as DeviceButton
  const buttons = [
    { ...createKey('line', 70), display_count: 1 },
    createKey('line', 72),
    createKey('BLF', null, '71'),
    // A system extension, such as the number for listening to voicemail.
    createKey('presence', 98),
    createKey('presence', 99),
    createKey('rollover', 70, '70'),
    createKey('rollover', 99, '99'),
    createKey('parking_slot', 70, '5903'),
    createKey('voicemail', null, '500'),
    createKey('voicemail', 501),
  ]
  // 98 is in neither set. That is enough to keep a watching key, which is lost only if its
  // extension is known to be deleted.
  const keys = toClonedPhoneKeys({ buttons, primary_extension: { id: 70, number: '201' } }, 72, {
    lineIds: new Set([70, 71, 72]),
    deletedIds: new Set([99, 501]),
  })
  const copies = toDeviceButtons(keys, { primaryExtensionId: 72 })
  expect(
    copies.map(({ button_function, extension, button_value }) =>
      [button_function, extension, button_value].join(' '),
    ),
  ).toEqual([
    'line 72 72',
    'presence 71 71',
    'presence 98 98',
    'rollover 72 72',
    'rollover 72 72',
    'parking_slot 72 5903',
    'voicemail 500 500',
  ])
})
