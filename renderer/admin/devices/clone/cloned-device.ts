// Copies the settings and keys of a phone to a new one.
import type { Device, DeviceButton } from '@/core/service/devices'
import type { DeviceSettingsToSave } from '../device-body'
import type { DeviceModel } from '../device-queries'
import { isWifiOnlyModel, supportsWifi } from '../form/device-model-rules'
import { extensionIdOf, type PhoneKey } from '../key-layout'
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
    pages: model.pages ? Math.min(Math.max(source.pages || 1, 1), model.pages) : 0,
  }
}

interface ExistingTargets {
  /** Ids of the active lines. */
  lineIds: ReadonlySet<number>
  /** Ids of the shared voicemail boxes, or `undefined` if they have not loaded. */
  boxIds: ReadonlySet<number> | undefined
}

/**
 * Returns the keys of the original phone. References to extensions that no longer exist are removed: `toDeviceButtons`
 * later gives these keys the primary line, or drops them. Keys for deleted voicemail boxes are left out.
 */
export function toClonedPhoneKeys(
  buttons: readonly DeviceButton[],
  primaryExtensionId: number,
  { lineIds, boxIds }: ExistingTargets,
): PhoneKey[] {
  return buttons.flatMap((button): PhoneKey[] => {
    const id = extensionIdOf(button.extension)
    const functionName = normalizeKeyFunctionName(button.button_function)
    const key = { ...button, button_function: functionName }
    if (functionName === 'voicemail')
      return id && (boxIds?.has(id) ?? true) ? [{ ...key, extension: id }] : []
    // The first key has this line already.
    const isRepeated = functionName === 'line' && id === primaryExtensionId && !isFirst(button)
    if (isRepeated) return []
    const extension = id && lineIds.has(id) ? id : null
    const ownValue = extension === null ? null : String(extension)
    const value = functionName === 'parking_slot' ? (button.button_value ?? null) : ownValue
    return [{ ...key, extension, button_value: value }]
  })
}

function isFirst({ type, display_count }: DeviceButton): boolean {
  return type === 'LineButton' && display_count === 1
}
