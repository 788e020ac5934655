import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ExtensionRoutes } from './extensions'
import type { ListQuery } from './paging'
import { createOperations, type Id } from './route'
import type { SystemSettingsRoutes } from './system-settings'
import type { UserRoutes } from './users'

export interface DeviceRoutes {
  'GET /app/v1/pbxes/{pbxId}/devices/': { query: ListQuery }
  'POST /app/v1/pbxes/{pbxId}/devices/': { body: object }
  'GET /app/v1/pbxes/{pbxId}/devices/{id}/': unknown
  'PATCH /app/v1/pbxes/{pbxId}/devices/{id}/': { body: object }
  'DELETE /app/v1/pbxes/{pbxId}/devices/{id}/': unknown
  'POST /app/v1/pbxes/{pbxId}/devices/rebuild/': unknown
  'POST /app/v1/pbxes/{pbxId}/devices/rebuild-and-reboot/': unknown
  'POST /app/v1/pbxes/{pbxId}/devices/bulk-reload-config/': { body: { ids: Id[] } }
  'POST /app/v1/pbxes/{pbxId}/devices/bulk-reload-config-and-reboot/': { body: { ids: Id[] } }
  'PATCH /app/v1/pbxes/{pbxId}/devices/mass-edit/': { body: object }
  'GET /app/v1/pbxes/{pbxId}/devices/validate-mac-address/': {
    query: { mac_address: string; device_id: Id | undefined }
  }
  'GET /app/v1/device-models/': unknown
  'GET /app/v1/pbxes/{pbxId}/directories/': unknown
}

type OtherRoutes = ExtensionRoutes & SystemSettingsRoutes & UserRoutes

export function createDevices(transport: ApiTransport) {
  const { call, find, send } = createOperations<DeviceRoutes & OtherRoutes>(transport)
  return {
    getDevices: ({ pbx_id, ...query }: { pbx_id: Id } & ListQuery, options?: RequestOptions) =>
      find('GET /app/v1/pbxes/{pbxId}/devices/')(pbx_id, query, options),
    getDevice: call('GET /app/v1/pbxes/{pbxId}/devices/{id}/'),
    createDevice: send('POST /app/v1/pbxes/{pbxId}/devices/'),
    updateDevice: send('PATCH /app/v1/pbxes/{pbxId}/devices/{id}/'),
    deleteDevice: call('DELETE /app/v1/pbxes/{pbxId}/devices/{id}/'),
    rebuildDevices: call('POST /app/v1/pbxes/{pbxId}/devices/rebuild/'),
    rebuildAndRebootDevices: call('POST /app/v1/pbxes/{pbxId}/devices/rebuild-and-reboot/'),
    reloadDeviceConfig: (pbxId: Id, ids: Id[]) =>
      send('POST /app/v1/pbxes/{pbxId}/devices/bulk-reload-config/')(pbxId, { ids }),
    rebootDevice: (pbxId: Id, ids: Id[]) =>
      send('POST /app/v1/pbxes/{pbxId}/devices/bulk-reload-config-and-reboot/')(pbxId, { ids }),
    massEditDevices: send('PATCH /app/v1/pbxes/{pbxId}/devices/mass-edit/'),
    validateMac: (pbxId: Id, macAddress: string, deviceId?: Id) =>
      find('GET /app/v1/pbxes/{pbxId}/devices/validate-mac-address/')(pbxId, {
        mac_address: macAddress,
        device_id: deviceId,
      }),

    // What the device forms offer to choose from.
    getModels: call('GET /app/v1/device-models/'),
    getDirectories: call('GET /app/v1/pbxes/{pbxId}/directories/'),
    getSystemDefaults: call('GET /app/v1/pbx/{pbxId}/system-settings/'),
    getExtensionLines: call('GET /app/v1/pbxes/{pbxId}/extension-lines/'),
    getSharedVoicemailBoxes: call('GET /app/v1/pbxes/{pbxId}/shared-voicemail-box/'),
    getUsers: (pbxId: number) => find('GET /app/v2/users/')({ pbx_id: pbxId, paginate: false }),
  }
}
