import type { DeviceRequestBody, WifiSecurity } from '@/core/service/devices'

/**
 * The settings to save, converted from the values of a form or from a copied phone. `toDeviceUpdateBody` removes those
 * that the service doesn't accept.
 */
export interface DeviceSettingsToSave extends DeviceRequestBody {
  /** Takes precedence over `assigned_user`. */
  assigned_user_id?: number | null
  /** Sent as the extension of the first key. */
  primary_extension_id?: number | null
  line_button_count?: number | null
  // The requests that save a phone don't accept its Wi-Fi network.
  wifi_network_ssid?: string | null
  wifi_security_mode?: WifiSecurity | null
  wifi_password?: string | null
}

const MAX_NAME_LENGTH = 50

export function toDeviceUpdateBody(draft: DeviceSettingsToSave): DeviceRequestBody {
  const {
    assigned_user_id,
    primary_extension_id: _line,
    line_button_count: _count,
    wifi_network_ssid: _ssid,
    wifi_security_mode: _security,
    wifi_password: _password,
    ...body
  } = draft
  if (assigned_user_id !== undefined) body.assigned_user = assigned_user_id
  const name = body.name ?? body.station_label
  if (name !== undefined) body.name = limitName(name)
  return body
}

export function toNewDeviceBody(draft: DeviceSettingsToSave): DeviceRequestBody {
  return { has_new_config: true, pages: 0, ...toDeviceUpdateBody(draft) }
}

/** Shortens a name without splitting accented letters or emoji. */
function limitName(text: string): string {
  let name = ''
  let length = 0
  for (const { segment } of new Intl.Segmenter().segment(text)) {
    length += [...segment].length
    if (length > MAX_NAME_LENGTH) break
    name += segment
  }
  return name.trimEnd()
}
