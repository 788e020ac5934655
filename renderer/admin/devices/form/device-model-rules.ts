// What a model can do decides what its phone can be set to.
import type { DeviceModel } from '../device-queries'
import type { Choice, DeviceValues } from './device-values'

/** Has no cable. */
const ALWAYS_WIFI = { id: 49, name: 'AX83H' }

/** None for the model means that nothing is known of it: its id may tell all the same. */
export function hasSteadyWifi(modelId: Choice, model: DeviceModel | undefined): boolean {
  return modelId === ALWAYS_WIFI.id || model?.name.replace(/[\s-]/g, '').toUpperCase() === ALWAYS_WIFI.name
}

export function canHaveWifi(model: DeviceModel | undefined): boolean {
  return Boolean(model?.supports_wifi || model?.supports_wifi_toggle)
}

const NO_WIFI = {
  wifi_enabled: false,
  wifi_network_ssid: '',
  wifi_security_mode: 'NONE',
  wifi_password: '',
} as const satisfies Partial<DeviceValues>

/** What somebody changes who chooses another model. */
export function chooseModel(
  id: Choice,
  former: { id: Choice; model: DeviceModel | undefined },
  model: DeviceModel | undefined,
): Partial<DeviceValues> {
  if (hasSteadyWifi(id, model)) return { device_model: id, wifi_enabled: true }
  if (!model?.supports_wifi) return { device_model: id, ...NO_WIFI }
  return { device_model: id, ...(hasSteadyWifi(former.id, former.model) && { wifi_enabled: false }) }
}

/**
 * What the model cannot do is off, whatever is stored. A model that is not in the catalogue, or not yet, takes nothing
 * away.
 */
export function settleModel(
  { device_model, pages, sidecar_enabled, nat_method, acoustic_shield_enabled }: DeviceValues,
  model: DeviceModel | undefined,
): Partial<DeviceValues> {
  const wifi = hasSteadyWifi(device_model, model) && { wifi_enabled: true }
  if (!model) return { ...wifi }
  return {
    ...(canHaveWifi(model) ? {} : NO_WIFI),
    ...wifi,
    pages: model.buttons_per_page ? pages || 1 : '',
    sidecar_enabled: sidecar_enabled && model.sidecar_supported,
    nat_method: nat_method && model.supports_nat,
    acoustic_shield_enabled: acoustic_shield_enabled && model.supports_acoustic_shield,
  }
}

/** The pages to choose from, and the stored number where the model has fewer. */
export function offerPages(model: DeviceModel | undefined, pages: Choice): number[] {
  if (!model?.buttons_per_page || !model.pages) return []
  const offered = Array.from({ length: model.pages }, (_, index) => index + 1)
  return pages === '' || offered.includes(pages) ? offered : [...offered, pages].sort((a, b) => a - b)
}

/** How many keys the phone has; nothing where nobody knows. */
export function countLineKeys(model: DeviceModel | undefined, pages: Choice): number | undefined {
  if (model?.pages && model.buttons_per_page) return (pages || 1) * model.buttons_per_page
  return model?.dss_key_count
}
