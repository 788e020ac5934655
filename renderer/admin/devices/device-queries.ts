// Queries for the desk phones of a PBX and for the options of their forms.
import { queryOptions } from '@tanstack/react-query'
import { DEVICES_KEY_PREFIX, USERS_KEY_PREFIX } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { getExtensionsKeyPrefix } from '@/core/records/extensions'
import type { DeviceFilter, DeviceModelEntry } from '@/core/service/devices'
import type { ExtensionLine } from '@/core/service/extensions'
import type { ListQueryParams } from '@/core/service/pagination'
import type { NamedUser } from '@/core/service/users'
import { getApiFamilies } from '@/core/session/use-api'
import { normalizeMacSearch } from './mac-address'

const getDevicesKeyPrefix = (pbxId: number) => [...DEVICES_KEY_PREFIX, pbxId]

export const getDeviceQueryKey = (pbxId: number, deviceId: number) => [
  ...getDevicesKeyPrefix(pbxId),
  'one',
  deviceId,
]

export const getDeviceListsKeyPrefix = (pbxId: number) => [...getDevicesKeyPrefix(pbxId), 'list']

export function paginatedDevicesQuery(pbxId: number, { search, ...query }: ListQueryParams & DeviceFilter) {
  const params = { ...query, search: search && normalizeMacSearch(search) }
  return {
    queryKey: [...getDeviceListsKeyPrefix(pbxId), params],
    queryFn: async ({ signal }: { signal: AbortSignal }) =>
      unwrapResponse(await getApiFamilies().devices.getDevices({ pbx_id: pbxId, ...params }, { signal })),
  }
}

export function deviceQuery(pbxId: number, deviceId: number) {
  return queryOptions({
    queryKey: getDeviceQueryKey(pbxId, deviceId),
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().devices.getDevice(pbxId, deviceId, { signal })),
  })
}

/** Creates the query for the catalog of phone models. `normalizeDeviceModelFields` unifies alternative field names. */
export function deviceModelsQuery() {
  return queryOptions({
    queryKey: ['deviceModels'],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().devices.getModels({}, { signal })).results.map(
        normalizeDeviceModelFields,
      ),
  })
}

/**
 * Creates the query for the active lines and their users. Its key begins with the key of the extensions, so the lines
 * are refetched when an extension changes.
 */
export function phoneLinesQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...getExtensionsKeyPrefix(pbxId), 'phoneLines'],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().extensions.getExtensionLines(pbxId, {}, { signal }))
        .results.filter(isActive)
        .map(toLine),
  })
}

/** Creates the query for the voicemail boxes that a key can monitor. */
export function sharedVoicemailBoxesQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...getExtensionsKeyPrefix(pbxId), 'voicemailBoxes'],
    queryFn: async ({ signal }) =>
      unwrapResponse(
        await getApiFamilies().extensions.getSharedVoicemailBoxes(pbxId, {}, { signal }),
      ).results.map(({ id, number, name }) => ({ id, number, name })),
  })
}

/** Creates the query for the users from whom the user of a desk phone is selected. */
export function deviceOwnerOptionsQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...USERS_KEY_PREFIX, pbxId, 'phones'],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().devices.getUsers(pbxId, { signal })).results.map(toUser),
  })
}

export function phoneBooksQuery(pbxId: number) {
  return queryOptions({
    queryKey: ['directories', pbxId],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().devices.getDirectories(pbxId, {}, { signal })).results,
  })
}

export type DeviceModel = ReturnType<typeof normalizeDeviceModelFields>
/** An active line, with the id of its user if the service reports it. */
export type PhoneLine = ReturnType<typeof toLine>
export type DeviceOwnerOption = ReturnType<typeof toUser>

/** Returns a model of the catalog with uniform field names. The service has alternative names for some fields. */
export function normalizeDeviceModelFields(entry: DeviceModelEntry) {
  const { buttons_per_page: keysPerPage, pages } = entry
  return {
    ...entry,
    manufacturer_id: entry.manufacturer_id ?? entry.device_manufacturer_id ?? 0,
    manufacturer_name: entry.manufacturer_name ?? '',
    dss_key_count:
      entry.dss_key_count ??
      entry.line_button_count ??
      (keysPerPage && pages ? keysPerPage * pages : undefined),
    sidecar_supported: entry.sidecar_supported ?? entry.sidecar_enabled ?? false,
    supports_wifi: entry.supports_wifi ?? entry.supports_wifi_toggle ?? false,
    supports_acoustic_shield:
      entry.supports_acoustic_shield ?? entry.supports_acoustic_shield_toggle ?? false,
    supports_nat: entry.supports_nat ?? true,
  }
}

/** A line with its state and its user. Which of these fields exist depends on the version of the service. */
interface OwnedLine extends Pick<ExtensionLine, 'id' | 'number' | 'name'> {
  active?: boolean | number | string | null
  assigned_user_id?: number | string | null
  assigned_user?: number | { id?: number | string } | null
}

function isActive({ active }: OwnedLine): boolean {
  return active == null || (Boolean(active) && active !== '0')
}

function toLine({ id, number, name, assigned_user_id: rawUserId, assigned_user: user }: OwnedLine) {
  const userId = Number(rawUserId ?? (typeof user === 'object' ? user?.id : user) ?? Number.NaN)
  return { id, number, name, userId: Number.isFinite(userId) ? userId : undefined }
}

function toUser({ id, username, full_name, name, first_name, last_name }: NamedUser) {
  const names = [first_name, last_name].filter(Boolean).join(' ')
  return { id, username, full_name: full_name || name || names || `User ${id}` }
}
