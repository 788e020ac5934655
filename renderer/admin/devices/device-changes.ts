// Requests that change the desk phones of a PBX. After a phone was created or changed, another request makes it reload
// its configuration.
import { queryClient } from '@/core/cache/query-client'
import { createRecordOnce } from '@/core/http/create-once'
import { runWithConcurrencyLimit } from '@/core/http/run-with-limit'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { Logger } from '@/core/logging/logger'
import { changeRecord, invalidateRecords } from '@/core/records/changes'
import type { Device, DeviceMassEditEntry } from '@/core/service/devices'
import type { Page } from '@/core/service/pagination'
import { getApiFamilies } from '@/core/session/use-api'
import { type DeviceSettingsToSave, toDeviceUpdateBody, toNewDeviceBody } from './device-body'
import { getDeviceListsKeyPrefix, getDeviceQueryKey } from './device-queries'
import { type PhoneKey, toDeviceButtons } from './key-layout'
import { stripMacSeparators } from './mac-address'

const logger = new Logger('Devices')

/** The request that failed after a phone was changed, if any. */
type FailedCommand = 'reload' | 'reboot' | undefined

export async function createDevice(pbxId: number, draft: DeviceSettingsToSave): Promise<Device> {
  const { devices } = getApiFamilies()
  const body = toNewDeviceBody(draft)
  const address = toMacDigits(body.device_mac_address)
  const device = await createRecordOnce({
    key: ['device', pbxId, address],
    create: () => changeRecord('device', devices.createDevice(pbxId, body)),
    findEqual: async () => {
      const { results } = unwrapResponse(await devices.getDevices({ pbx_id: pbxId, search: address }))
      return results.filter(candidate => toMacDigits(candidate.device_mac_address) === address)
    },
  })
  // A new phone is usually not plugged in yet, so the caller doesn't learn whether the reload failed.
  await requestReprovisioning(pbxId, [device.id])
  return device
}

export async function updateDevice(
  pbxId: number,
  deviceId: number,
  draft: DeviceSettingsToSave,
  { reboots }: { reboots: boolean },
): Promise<{ device: Device; failedCommand: FailedCommand }> {
  const body = toDeviceUpdateBody(draft)
  const device = await changeRecord('device', getApiFamilies().devices.updateDevice(pbxId, deviceId, body))
  return { device, failedCommand: await requestReprovisioning(pbxId, [deviceId], reboots) }
}

const toMacDigits = (address = '') => stripMacSeparators(address).toLowerCase()

interface Clone {
  /** The settings of the new phone, both entered and copied. */
  draft: DeviceSettingsToSave
  keys: readonly PhoneKey[]
  modelHasSidecar: boolean
  /** The number of keys on the new phone. */
  maxLineKeys: number | undefined
}

/** Creates a phone with settings and keys that were copied from another one. */
export function saveClonedDevice(pbxId: number, clone: Clone): Promise<Device> {
  const { draft, keys, modelHasSidecar, maxLineKeys } = clone
  const buttons = toDeviceButtons(keys, {
    primaryExtensionId: draft.primary_extension_id ?? undefined,
    beginsWithLine: true,
    includesSidecar: modelHasSidecar && draft.sidecar_enabled === true,
    maxLineKeys,
  })
  return createDevice(pbxId, { ...draft, buttons })
}

/** Removes the phone from the cached lists at once, and restores it there if the request fails. */
export async function deleteDevice(pbxId: number, deviceId: number): Promise<void> {
  const lists = { queryKey: getDeviceListsKeyPrefix(pbxId) }
  await queryClient.cancelQueries(lists)
  const previousPages = queryClient.getQueriesData<Page<Device>>(lists)
  queryClient.setQueriesData<Page<Device>>(lists, page => {
    const results = page?.results.filter(({ id }) => id !== deviceId)
    if (!page || !results || results.length === page.results.length) return page
    return { ...page, results, count: Math.max(0, page.count - 1) }
  })
  try {
    unwrapResponse(await getApiFamilies().devices.deleteDevice(pbxId, deviceId))
    queryClient.removeQueries({ queryKey: getDeviceQueryKey(pbxId, deviceId) })
  } catch (failure) {
    for (const [key, page] of previousPages) queryClient.setQueryData(key, page)
    throw failure
  } finally {
    void invalidateRecords('device')
  }
}

export async function massEditDevices(
  pbxId: number,
  changes: DeviceMassEditEntry[],
  { reboots }: { reboots: boolean },
): Promise<FailedCommand> {
  await changeRecord('device', getApiFamilies().devices.massEditDevices(pbxId, changes))
  return requestReprovisioning(pbxId, [...new Set(changes.map(({ id }) => id))], reboots)
}

/** Resolves to the number of phones for which a request failed. */
export async function setDesiredFirmware(
  pbxId: number,
  deviceIds: number[],
  version: string,
): Promise<number> {
  const { devices } = getApiFamilies()
  const results = await runWithConcurrencyLimit(deviceIds, async id => {
    unwrapResponse(await devices.updateDevice(pbxId, id, { desired_firmware_version: version }))
    unwrapResponse(await devices.reloadDeviceConfig(pbxId, [id]))
  })
  void invalidateRecords('device')
  return results.filter(({ status }) => status === 'rejected').length
}

/** Makes the phones reload their configuration, or reboot. */
export async function reprovisionDevices(
  pbxId: number,
  ids: number[],
  { reboots }: { reboots: boolean },
): Promise<void> {
  const { devices } = getApiFamilies()
  await changeRecord(
    'device',
    reboots ? devices.rebootDevice(pbxId, ids) : devices.reloadDeviceConfig(pbxId, ids),
  )
}

/** Rebuilds the configuration of all phones of the PBX. */
export async function rebuildDevices(pbxId: number, { reboots }: { reboots: boolean }): Promise<void> {
  const { devices } = getApiFamilies()
  await changeRecord(
    'device',
    reboots ? devices.rebuildAndRebootDevices(pbxId) : devices.rebuildDevices(pbxId),
  )
}

async function requestReprovisioning(pbxId: number, ids: number[], reboots = false): Promise<FailedCommand> {
  const { devices } = getApiFamilies()
  const response = await (reboots ? devices.rebootDevice(pbxId, ids) : devices.reloadDeviceConfig(pbxId, ids))
  if (response.ok) return undefined
  const command = reboots ? 'reboot' : 'reload'
  logger.warn(`The ${command} of changed phones failed`, {
    status: response.status,
    count: ids.length,
  })
  return command
}
