import type { ApiTransport } from '../http/transport'
import { createOperations } from './route'

export interface SystemSettings {
  /** An IANA id, or one of the names that older versions wrote: read it through `toIanaTimeZone`. */
  default_time_zone?: string | null
}

export interface SystemSettingsRoutes {
  'GET /app/v1/pbx/{pbxId}/system-settings/': { answer: SystemSettings }
  'PATCH /app/v1/pbx/{pbxId}/system-settings/': { body: object }
}

export function createSystemSettings(transport: ApiTransport) {
  const { call, send } = createOperations<SystemSettingsRoutes>(transport)
  return {
    getSystemSettings: call('GET /app/v1/pbx/{pbxId}/system-settings/'),
    updateSystemSettings: send('PATCH /app/v1/pbx/{pbxId}/system-settings/'),
    transport,
  }
}
