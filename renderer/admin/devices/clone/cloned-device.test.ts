import { expect, it } from 'vitest'
import type { Device, DeviceButton } from '@/core/service/devices'
import type { DeviceModel } from '../device-queries'
import { toClonedDeviceSettings, toClonedPhoneKeys } from './cloned-device'

const VALUES = {
  device_mac_address: '02:15:65-0a.0b 0c',
  station_label: ' Room 2 ',
  assigned_user: 4,
  primary_extension: 70,
}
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
  expect(toClonedDeviceSettings(VALUES, SOURCE, { ...MODEL, pages: 2 }).pages).toBe(2)
  expect(toClonedDeviceSettings(VALUES, SOURCE, { ...MODEL, id: 42 })).toMatchObject({
    desired_firmware_version: '84.86.0.15',
  })
  expect(
    toClonedDeviceSettings(VALUES, { ...SOURCE, wifi_enabled: false }, { ...MODEL, name: 'AX 83H' })
      .wifi_enabled,
  ).toBe(true)
})

it('copies keys without extensions and voicemail boxes that no longer exist', () => {
  const key = (
    button_function: string,
    extension: number,
    overrides: Partial<DeviceButton> = {},
  ): DeviceButton => ({
    type: 'LineButton',
    display_count: 2,
    button_function,
    extension: { id: extension },
    ...overrides,
  })
  const keys = [
    key('line', 70, { display_count: 1 }),
    key('line', 70),
    key('BLF', 71),
    key('rollover', 99, { button_value: '99' }),
    key('parking_slot', 99, { button_value: '5903' }),
    key('voicemail', 500),
    key('voicemail', 501),
  ]
  const copyKeys = (boxIds: Set<number> | undefined) =>
    toClonedPhoneKeys(keys, 70, { lineIds: new Set([70, 71]), boxIds }).map(
      ({ button_function, extension, button_value }) => [button_function, extension, button_value].join(' '),
    )
  const others = ['line 70 70', 'presence 71 71', 'rollover  ', 'parking_slot  5903']
  expect(copyKeys(new Set([500]))).toEqual([...others, 'voicemail 500 '])
  // The voicemail boxes have not loaded.
  expect(copyKeys(undefined)).toEqual([...others, 'voicemail 500 ', 'voicemail 501 '])
})
