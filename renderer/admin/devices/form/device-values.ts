// The values of the device form, and their conversion from and to a stored phone.
import { toPhoneTimeZoneName } from '@/core/formats/time-zones'
import type {
  Device,
  DeviceJitterLevel,
  DevicePurchaseSource,
  DeviceSipTransport,
  ServerGroupHostRole,
  WifiSecurity,
} from '@/core/service/devices'
import type { DeviceSettingsToSave } from '../device-body'
import { getPhoneKeyExtensionIds, type PhoneKey, toPhoneKeys } from '../key-layout'
import { formatMacAddress, stripMacSeparators } from '../mac-address'

/** The id of the selected record, or an empty string if none is selected. */
export type SelectedId = number | ''

export interface DeviceFieldValues {
  device_model: SelectedId
  assigned_user: SelectedId
  /** The line of the first key. */
  primary_extension: SelectedId
  corporate_directory: SelectedId
  source: DevicePurchaseSource
  /** `2027-03-31`, or empty. */
  warranty_expires_at: string
  device_mac_address: string
  /** `null` while the name is generated from the user and the line. */
  station_label: string | null
  time_zone: string
  dst_enable: boolean
  transport: DeviceSipTransport
  jitter: DeviceJitterLevel
  server_group_host: ServerGroupHostRole
  allow_provision_retrieval: boolean
  sidecar_enabled: boolean
  nat_method: boolean
  /** The number of key pages in use. */
  pages: SelectedId
  wifi_enabled: boolean
  wifi_network_ssid: string
  wifi_security_mode: WifiSecurity
  wifi_password: string
  acoustic_shield_enabled: boolean
  buttons: readonly PhoneKey[]
  /** The keys that the user changed. They are separate from the stored ones, which a colleague may change. */
  changedKeys: readonly PhoneKey[]
}

/** The values that would be saved now, with the generated name, and with the changed keys among `buttons`. */
export interface NormalizedDeviceFieldValues extends DeviceFieldValues {
  station_label: string
}

/** The keys of a new phone: its line, a second call on that line, and two parking slots. */
const DEFAULT_PHONE_KEYS: readonly PhoneKey[] = [
  { button_function: 'line', button_label: 'Line 1' },
  { button_function: 'rollover' },
  { button_function: 'parking_slot', button_value: '5901', slot_number: 5901, button_label: 'P1' },
  { button_function: 'parking_slot', button_value: '5902', slot_number: 5902, button_label: 'P2' },
].map((key, index) => ({ type: 'LineButton', display_count: index + 1, ...key }))

const NEW_DEVICE: DeviceFieldValues = {
  device_model: '',
  assigned_user: '',
  primary_extension: '',
  corporate_directory: '',
  source: 'vantri-new',
  warranty_expires_at: '',
  device_mac_address: '',
  station_label: null,
  time_zone: '',
  dst_enable: true,
  transport: 'TLS',
  jitter: 'normal',
  server_group_host: 'primary',
  allow_provision_retrieval: true,
  sidecar_enabled: false,
  nat_method: false,
  pages: 1,
  wifi_enabled: false,
  wifi_network_ssid: '',
  wifi_security_mode: 'NONE',
  wifi_password: '',
  acoustic_shield_enabled: false,
  buttons: DEFAULT_PHONE_KEYS,
  changedKeys: [],
}

const SOURCES: readonly (DevicePurchaseSource | null)[] = ['vantri-new', 'vantri-refurbished', 'customer']

/** Returns the values of a stored phone, or the defaults of a new one. */
export function toDeviceFieldValues(
  device: Device | undefined,
  pbxTimeZone: string | null | undefined,
): DeviceFieldValues {
  const fallbackZone = toPhoneTimeZoneName(pbxTimeZone)
  if (!device) return { ...NEW_DEVICE, time_zone: fallbackZone }
  // Older phones lack some of these fields.
  return {
    device_model: device.device_model,
    assigned_user: device.assigned_user?.id ?? '',
    primary_extension: device.primary_extension?.id ?? '',
    corporate_directory: device.corporate_directory ?? '',
    source: device.source && SOURCES.includes(device.source) ? device.source : 'customer',
    warranty_expires_at: device.warranty_expires_at?.slice(0, 10) ?? '',
    device_mac_address: formatMacAddress(device.device_mac_address),
    station_label: device.station_label || null,
    time_zone: device.time_zone || fallbackZone,
    dst_enable: device.dst_enable ?? true,
    transport: device.transport || 'UDP',
    jitter: device.jitter || 'normal',
    server_group_host: device.server_group_host || 'primary',
    allow_provision_retrieval: device.allow_provision_retrieval ?? true,
    sidecar_enabled: device.sidecar_enabled ?? false,
    nat_method: device.nat_method ?? false,
    pages: device.pages ?? 1,
    wifi_enabled: device.wifi_enabled ?? false,
    wifi_network_ssid: device.wifi_network_ssid ?? '',
    wifi_security_mode: device.wifi_security_mode || 'NONE',
    wifi_password: device.wifi_password ?? '',
    acoustic_shield_enabled: device.acoustic_shield_enabled ?? false,
    buttons: toPhoneKeys(device),
    changedKeys: [],
  }
}

/** Returns the ids of the line and of the extensions that have keys. */
export function getExtensionIds({
  primary_extension: line,
  buttons = [],
  changedKeys = [],
}: Partial<DeviceFieldValues>): number[] {
  return [...(line ? [line] : []), ...getPhoneKeyExtensionIds([...buttons, ...changedKeys])]
}

interface BodyOptions {
  /** Only staff may change the source and the warranty. */
  isStaff: boolean
}

/** Returns the fields to send. The request doesn't accept the Wi-Fi network of a phone. */
export function toDeviceSettingsBody(
  values: NormalizedDeviceFieldValues,
  { isStaff }: BodyOptions,
): DeviceSettingsToSave {
  const { device_model, assigned_user, corporate_directory, pages } = values
  return {
    ...(device_model && { device_model }),
    ...(assigned_user && { assigned_user }),
    ...(corporate_directory && { corporate_directory }),
    ...(isStaff && { source: values.source, warranty_expires_at: values.warranty_expires_at || null }),
    ...(pages !== '' && { pages }),
    device_mac_address: stripMacSeparators(values.device_mac_address),
    station_label: values.station_label.trim(),
    has_new_config: false,
    time_zone: values.time_zone,
    dst_enable: values.dst_enable,
    transport: values.transport,
    jitter: values.jitter,
    server_group_host: values.server_group_host,
    allow_provision_retrieval: values.allow_provision_retrieval,
    sidecar_enabled: values.sidecar_enabled,
    nat_method: values.nat_method,
    wifi_enabled: values.wifi_enabled,
    acoustic_shield_enabled: values.acoustic_shield_enabled,
  }
}
