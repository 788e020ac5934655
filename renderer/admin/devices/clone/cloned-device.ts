// Copies the settings and keys of a phone to a new one.
import type { Device } from '@/core/service/devices'
import type { DeviceSettingsToSave } from '../device-body'
import type { DeviceModel } from '../device-queries'
import { getPageCountForKeys, isWifiOnlyModel, supportsWifi } from '../form/device-model-rules'
import { type PhoneKey, removeExtension, toPhoneKeys } from '../key-layout'
import { normalizeKeyFunctionName } from '../keys/key-functions'
import { stripMacSeparators } from '../mac-address'

/** The fields of the original phone that are available before it has loaded. */
export type DeviceCloneSource = Pick<
  Device,
  'id' | 'device_model' | 'station_label' | 'assigned_user' | 'primary_extension'
>

/** The values that the user enters for the new phone. */
interface CloneValues {
  device_mac_address: string
  station_label: string
  assigned_user: number
  primary_extension: number
}

export function toClonedDeviceSettings(
  values: CloneValues,
  source: Device,
  model: DeviceModel,
): DeviceSettingsToSave {
  const { corporate_directory, time_zone, dst_enable, server_group_host } = source
  // Other models need other firmware.
  const firmware = source.device_model === model.id && source.desired_firmware_version?.trim()
  return {
    device_model: model.id,
    device_mac_address: stripMacSeparators(values.device_mac_address),
    station_label: values.station_label.trim(),
    assigned_user: values.assigned_user,
    primary_extension_id: values.primary_extension,
    has_new_config: false,
    transport: source.transport || 'UDP',
    jitter: source.jitter || 'normal',
    allow_provision_retrieval: source.allow_provision_retrieval ?? true,
    ...(corporate_directory && { corporate_directory }),
    ...(time_zone && { time_zone }),
    ...(dst_enable !== undefined && { dst_enable }),
    ...(server_group_host && { server_group_host }),
    ...(firmware && { desired_firmware_version: firmware }),
    // The new model may lack features of the original one.
    sidecar_enabled: (source.sidecar_enabled ?? false) && model.sidecar_supported,
    nat_method: (source.nat_method ?? false) && model.supports_nat,
    acoustic_shield_enabled: (source.acoustic_shield_enabled ?? false) && model.supports_acoustic_shield,
    wifi_enabled: isWifiOnlyModel(model.id, model) || (supportsWifi(model) && (source.wifi_enabled ?? false)),
    pages: getPageCountForKeys(model, toPhoneKeys(source), source.pages),
  }
}

interface ExtensionStates {
  /** Ids of the active lines. */
  lineIds: ReadonlySet<number>
  deletedIds: ReadonlySet<number>
}

/**
 * Returns the keys of the original phone for a phone with another line. Where this leaves a key without its extension,
 * `toDeviceButtons` later gives it the new line, or drops it.
 */
export function toClonedPhoneKeys(
  source: Pick<Device, 'buttons' | 'primary_extension'>,
  primaryExtensionId: number,
  { lineIds, deletedIds }: ExtensionStates,
): PhoneKey[] {
  return toPhoneKeys(source).flatMap((key): PhoneKey[] => {
    const functionName = normalizeKeyFunctionName(key.button_function)
    const id = key.extension ?? 0
    // The first key has this line already.
    if (functionName === 'line' && id === primaryExtensionId && !isFirst(key)) return []
    const isWatching = functionName === 'presence' || functionName === 'voicemail'
    const isKept = isWatching ? !deletedIds.has(id) : lineIds.has(id)
    return [isKept ? key : removeExtension(key)]
  })
}

function isFirst({ type, display_count }: PhoneKey): boolean {
  return type === 'LineButton' && display_count === 1
}
