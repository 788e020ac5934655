import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ExtensionRoutes } from './extensions'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders, type Id } from './route'
import type { SystemSettingsRoutes } from './system-settings'
import type { UserRoutes } from './users'

export type DeviceSipTransport = 'UDP' | 'TCP' | 'TLS'
export type DeviceJitterLevel = 'low' | 'normal' | 'high'
export type ServerGroupHostRole = 'primary' | 'secondary'
export type DevicePurchaseSource = 'vantri-new' | 'vantri-refurbished' | 'customer'
export type WifiSecurity = 'NONE' | 'WEP' | 'WPA' | 'WPA3'

/** The function of a key of a phone, or of its expansion module ("sidecar"). */
export interface DeviceButton {
  type: 'LineButton' | 'SidecarButton'
  /** Position among the keys of the same type, from 1. */
  display_count: number
  /** `line`, `rollover`, `speed_dial`, `dtmf`, `presence`, `parking_slot`, `voicemail` or a newer value. */
  button_function: string
  button_value?: string | null
  button_label?: string | null
  /** The extension that the key belongs to or monitors. */
  extension?: number | { id: number } | null
  speed_dial_value?: string | null
  slot_number?: number | null
}

/** The settings of a desk phone that administrators can change. */
interface DeviceSettings {
  device_model: number
  device_mac_address: string
  station_label: string
  name: string
  corporate_directory: number | null
  source: DevicePurchaseSource | null
  /** `2027-03-31` */
  warranty_expires_at: string | null
  /** One of the time zone names of the phones, not an IANA id. */
  time_zone: string
  dst_enable: boolean
  transport: DeviceSipTransport
  jitter: DeviceJitterLevel
  server_group_host: ServerGroupHostRole
  /** Whether the phone may fetch its configuration. */
  allow_provision_retrieval: boolean
  has_new_config: boolean
  sidecar_enabled: boolean
  /** True for STUN, false for the default NAT method. */
  nat_method: boolean
  /** Number of key pages in use, 0 if the model has none. */
  pages: number
  wifi_enabled: boolean
  acoustic_shield_enabled: boolean
  desired_firmware_version: string | null
}

/** A desk phone. */
export interface Device extends DeviceSettings {
  id: number
  device_model_name?: string
  assigned_user: { id: number; full_name: string } | null
  /** The line of the first key. */
  primary_extension: { id: number; number: string } | null
  line_button_count: number
  wifi_network_ssid?: string | null
  wifi_password?: string | null
  wifi_security_mode?: WifiSecurity | null
  self_reported_firmware_version: string | null
  self_reported_model: string | null
  last_provisioned_time: string | null
  last_provisioned_from: string | null
  created_at: string
  pbx_active?: boolean
  buttons: DeviceButton[]
}

export interface DeviceRequestBody extends Partial<DeviceSettings> {
  /** The id of a user. */
  assigned_user?: number | null
  buttons?: DeviceButton[]
}

/** The changes to one phone in a mass edit. */
export interface DeviceMassEditEntry extends Partial<DeviceSettings> {
  id: number
}

/** A phone model. Which fields are present, and under which name, depends on the manufacturer. */
export interface DeviceModelEntry {
  id: number
  name: string
  manufacturer_id?: number | null
  device_manufacturer_id?: number | null
  manufacturer_name?: string | null
  image_url?: string | null
  dss_key_count?: number | null
  line_button_count?: number | null
  buttons_per_page?: number | null
  pages?: number | null
  sidecar_supported?: boolean | null
  sidecar_enabled?: boolean | null
  sidecar_button_count?: number | null
  supports_wifi?: boolean | null
  supports_wifi_toggle?: boolean | null
  supports_acoustic_shield?: boolean | null
  supports_acoustic_shield_toggle?: boolean | null
  supports_nat?: boolean | null
}

/** A phone book that phones display. */
export interface PhoneBook {
  id: number
  name: string
}

export interface DeviceFilter {
  manufacturer_id?: number | undefined
  device_model?: number | undefined
  firmware_version?: string | undefined
  warranty?: 'unknown' | 'in_warranty' | 'expired' | undefined
  transport?: DeviceSipTransport | undefined
  jitter?: DeviceJitterLevel | undefined
  sidecar_enabled?: boolean | undefined
  provisioning?: 'enabled' | 'disabled' | 'changes_pending' | undefined
}

/** Reports whether a MAC address can be used. Which fields are present depends on the release of the service. */
interface MacCheck {
  valid?: boolean
  error?: boolean | string
  message?: string
}

type DeviceQuery = ListQueryParams & DeviceFilter

export interface DeviceRoutes {
  'GET /app/v1/pbxes/{pbxId}/devices/': { query: DeviceQuery; response: Page<Device> }
  'POST /app/v1/pbxes/{pbxId}/devices/': { body: DeviceRequestBody; response: Device }
  'GET /app/v1/pbxes/{pbxId}/devices/{id}/': { response: Device }
  'PATCH /app/v1/pbxes/{pbxId}/devices/{id}/': { body: DeviceRequestBody; response: Device }
  'DELETE /app/v1/pbxes/{pbxId}/devices/{id}/': unknown
  'POST /app/v1/pbxes/{pbxId}/devices/rebuild/': unknown
  'POST /app/v1/pbxes/{pbxId}/devices/rebuild-and-reboot/': unknown
  'POST /app/v1/pbxes/{pbxId}/devices/bulk-reload-config/': { body: { ids: Id[] } }
  'POST /app/v1/pbxes/{pbxId}/devices/bulk-reload-config-and-reboot/': { body: { ids: Id[] } }
  'PATCH /app/v1/pbxes/{pbxId}/devices/mass-edit/': { body: DeviceMassEditEntry[] }
  'GET /app/v1/pbxes/{pbxId}/devices/validate-mac-address/': {
    query: { mac_address: string; device_id: Id | undefined }
    response: MacCheck
  }
  'GET /app/v1/device-models/': { response: DeviceModelEntry[] | { results?: DeviceModelEntry[] } }
  'GET /app/v1/pbxes/{pbxId}/directories/': { response: PhoneBook[] | { results?: PhoneBook[] } }
}

type OtherRoutes = ExtensionRoutes & SystemSettingsRoutes & UserRoutes

export function createDeviceApi(transport: ApiTransport) {
  const { call, find, list, remove, repeat, save, send } = createRequestBuilders<DeviceRoutes & OtherRoutes>(
    transport,
  )
  return {
    getDevices: ({ pbx_id, ...query }: { pbx_id: Id } & DeviceQuery, options?: RequestOptions) =>
      list('GET /app/v1/pbxes/{pbxId}/devices/')(pbx_id, query, options),
    getDevice: call('GET /app/v1/pbxes/{pbxId}/devices/{id}/'),
    createDevice: send('POST /app/v1/pbxes/{pbxId}/devices/'),
    updateDevice: save('PATCH /app/v1/pbxes/{pbxId}/devices/{id}/'),
    deleteDevice: remove('DELETE /app/v1/pbxes/{pbxId}/devices/{id}/'),
    rebuildDevices: call('POST /app/v1/pbxes/{pbxId}/devices/rebuild/'),
    rebuildAndRebootDevices: call('POST /app/v1/pbxes/{pbxId}/devices/rebuild-and-reboot/'),
    reloadDeviceConfig: (pbxId: Id, ids: Id[]) =>
      send('POST /app/v1/pbxes/{pbxId}/devices/bulk-reload-config/')(pbxId, { ids }),
    rebootDevice: (pbxId: Id, ids: Id[]) =>
      send('POST /app/v1/pbxes/{pbxId}/devices/bulk-reload-config-and-reboot/')(pbxId, { ids }),
    massEditDevices: repeat('PATCH /app/v1/pbxes/{pbxId}/devices/mass-edit/'),
    validateMac: (pbxId: Id, macAddress: string, deviceId?: Id) =>
      find('GET /app/v1/pbxes/{pbxId}/devices/validate-mac-address/')(pbxId, {
        mac_address: macAddress,
        device_id: deviceId,
      }),

    // Options of the device forms.
    getModels: list('GET /app/v1/device-models/'),
    getDirectories: list('GET /app/v1/pbxes/{pbxId}/directories/'),
    getSystemDefaults: call('GET /app/v1/pbx/{pbxId}/system-settings/'),
    getExtensionLines: list('GET /app/v1/pbxes/{pbxId}/extension-lines/'),
    getSharedVoicemailBoxes: list('GET /app/v1/pbxes/{pbxId}/shared-voicemail-box/'),
    getUsers: (pbxId: number, options?: RequestOptions) =>
      list('GET /app/v2/users/')({ pbx_id: pbxId, paginate: false }, options),
  }
}
