// Rules that adjust the settings of a phone to its model.
import type { DeviceModel } from '../device-queries'
import type { PhoneKey } from '../key-layout'
import type { DeviceFieldValues, SelectedId } from './device-values'

/** The model that connects only through Wi-Fi. */
const WIFI_ONLY_MODEL = { id: 49, name: 'AX83H' }

/** Returns whether the model connects only through Wi-Fi. The id is enough if the models have not loaded. */
export function isWifiOnlyModel(modelId: SelectedId, model: DeviceModel | undefined): boolean {
  return (
    modelId === WIFI_ONLY_MODEL.id || model?.name.replace(/[\s-]/g, '').toUpperCase() === WIFI_ONLY_MODEL.name
  )
}

export function supportsWifi(model: DeviceModel | undefined): boolean {
  return Boolean(model?.supports_wifi || model?.supports_wifi_toggle)
}

const WIFI_OFF = {
  wifi_enabled: false,
  wifi_network_ssid: '',
  wifi_security_mode: 'NONE',
  wifi_password: '',
} as const satisfies Partial<DeviceFieldValues>

/**
 * Returns the values that follow from the model: features that it lacks are off, even if they are stored as on. If the
 * model is not in the catalog, or the catalog has not loaded, the features are kept.
 */
export function normalizeFeaturesForModel(
  { device_model, pages, sidecar_enabled, nat_method, acoustic_shield_enabled }: DeviceFieldValues,
  model: DeviceModel | undefined,
): Partial<DeviceFieldValues> {
  const wifi = isWifiOnlyModel(device_model, model) && { wifi_enabled: true }
  if (!model) return { ...wifi }
  return {
    ...(supportsWifi(model) ? {} : WIFI_OFF),
    ...wifi,
    pages: model.buttons_per_page ? pages || 1 : '',
    sidecar_enabled: sidecar_enabled && model.sidecar_supported,
    nat_method: nat_method && model.supports_nat,
    acoustic_shield_enabled: acoustic_shield_enabled && model.supports_acoustic_shield,
  }
}

/** Returns the options for the number of pages. Includes the stored number, even if the model has fewer pages. */
export function getKeyPageCountOptions(model: DeviceModel | undefined, pages: SelectedId): number[] {
  if (!model?.buttons_per_page || !model.pages) return []
  const pageNumbers = Array.from({ length: model.pages }, (_, index) => index + 1)
  return pages === '' || pageNumbers.includes(pages)
    ? pageNumbers
    : [...pageNumbers, pages].sort((a, b) => a - b)
}

/**
 * Returns how many pages a phone needs for the keys of another model, which may have larger pages, or none. `pages` is
 * the number on that model.
 */
export function getPageCountForKeys(
  model: DeviceModel | undefined,
  keys: readonly PhoneKey[],
  pages: SelectedId | null | undefined,
): number {
  if (!model?.pages) return 0
  const positions = keys.filter(({ type }) => type === 'LineButton').map(key => key.display_count)
  const neededPages = Math.ceil(Math.max(0, ...positions) / (model.buttons_per_page || Infinity))
  return Math.min(Math.max(pages || 1, neededPages), model.pages)
}

/** Returns the number of keys on the phone, or `undefined` if it is unknown. */
export function getPhoneKeyCount(model: DeviceModel | undefined, pages: SelectedId): number | undefined {
  if (model?.pages && model.buttons_per_page) return (pages || 1) * model.buttons_per_page
  return model?.dss_key_count
}
