// The models of desk phones, and the directories that they can show.
import type { DeviceModelEntry } from '@/core/service/devices'
import type { ServiceContext } from '../record-types'
import { defineRoutes, HttpError } from '../route-table'
import { createDeskPhoneImage } from './desk-phones/phone-image'

/** Models of two manufacturers. Older entries lack some fields or have other names for them. */
const MODELS: DeviceModelEntry[] = [
  phone(41, 'T53', { dss_key_count: 8, sidecar_supported: true, sidecar_button_count: 20 }),
  phone(42, 'T54W', {
    image_url: createDeskPhoneImage(4),
    buttons_per_page: 9,
    pages: 3,
    sidecar_supported: true,
    sidecar_button_count: 60,
    supports_wifi: true,
    supports_wifi_toggle: true,
  }),
  phone(43, 'T57W', {
    image_url: createDeskPhoneImage(10),
    dss_key_count: 60,
    sidecar_supported: true,
    sidecar_button_count: 60,
    supports_acoustic_shield: true,
  }),
  // A base station for handsets, without keys.
  phone(48, 'W70B', { dss_key_count: 0, supports_nat: false }),
  // A phone without a network port, whose Wi-Fi is always on.
  phone(49, 'AX83H', { dss_key_count: 4, supports_wifi: true }),
  { id: 71, name: 'Desk 4', device_manufacturer_id: 2, manufacturer_name: 'Orvane', line_button_count: 4 },
  { id: 72, name: 'Desk 12', device_manufacturer_id: 2, manufacturer_name: 'Orvane', line_button_count: 12 },
]

export default function deviceModels(_context: ServiceContext) {
  return {
    models: MODELS,
    routes: defineRoutes({
      'GET /app/v1/device-models/': () => ({ results: MODELS }),
      'GET /app/v1/pbxes/{pbxId}/directories/': ({ person, parameter }) => {
        const pbxId = Number(parameter('pbxId'))
        if (!person.pbx_ids.includes(pbxId)) throw new HttpError(404, { message: 'Not found.' })
        return getCorporateDirectoriesOfPbx(pbxId)
      },
    }),
  }
}

/** Returns the directories of contacts that the desk phones of a PBX can show. */
export function getCorporateDirectoriesOfPbx(pbxId: number) {
  return [
    { id: pbxId * 10 + 1, name: 'Everybody' },
    { id: pbxId * 10 + 2, name: 'Treatment rooms' },
  ]
}

function phone(id: number, name: string, rest: Partial<DeviceModelEntry>): DeviceModelEntry {
  return { id, name, manufacturer_id: 1, manufacturer_name: 'Yealink', ...rest }
}
