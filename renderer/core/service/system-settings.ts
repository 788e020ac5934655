import type { ApiTransport } from '../http/transport'
import { createRequestBuilders } from './route'

/** The settings that both administrators and staff of the service edit. */
interface SharedSettings {
  /** An IANA id, or a name that older releases stored. Read it with `toIanaTimeZone`. */
  default_time_zone: string | null
  extension_digits: number
  enable_intercom: boolean
  /** In whole seconds. */
  call_park_timeout: string
  default_area_code: string
  /** A phone number of the PBX. Null or empty for none. */
  default_caller_id: string | null
  default_send_fax_number: string | null
  default_emergency_name: string
  default_emergency_number: string
  /** The uuid of the extension that is notified of emergency calls. Empty for none. */
  alert_911: string
  default_hold_music_playlist: number | null
  enable_inbound_recording: boolean
  enable_outbound_recording: boolean
  enable_internal_recording: boolean
}

/** Settings for the whole PBX, as administrators edit them. */
export interface SystemSettings extends SharedSettings {
  /** The id of a virtual fax machine. */
  default_fax_extension: number | null
}

/** Settings for the whole PBX, as staff of the service edit them. */
export interface StaffPbxSystemSettings extends SharedSettings {
  default_fax_extension_id: number | null
  enable_vm_transcription: boolean
  schedules_v2: boolean
  enable_agent_statuses: boolean
  enable_call_analytics: boolean
}

export interface SystemSettingsRoutes {
  'GET /app/v1/pbx/{pbxId}/system-settings/': { response: SystemSettings }
  'PATCH /app/v1/pbx/{pbxId}/system-settings/': { body: Partial<SystemSettings>; response: SystemSettings }
  'GET /app/v2/pbx/{pbxId}/system-settings/': { response: StaffPbxSystemSettings }
  'PATCH /app/v2/pbx/{pbxId}/system-settings/': {
    body: Partial<StaffPbxSystemSettings>
    response: StaffPbxSystemSettings
  }
}

export function createPbxSystemSettingsApi(transport: ApiTransport) {
  const { call, save } = createRequestBuilders<SystemSettingsRoutes>(transport)
  return {
    getSystemSettings: call('GET /app/v1/pbx/{pbxId}/system-settings/'),
    updateSystemSettings: save('PATCH /app/v1/pbx/{pbxId}/system-settings/'),
    getSystemSettingsV2: call('GET /app/v2/pbx/{pbxId}/system-settings/'),
    updateSystemSettingsV2: save('PATCH /app/v2/pbx/{pbxId}/system-settings/'),
  }
}
