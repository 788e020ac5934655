import type { DeviceBody, WifiSecurity } from '@/core/service/devices'

/** What a form or a copied phone holds beside what is sent. */
export interface DeviceDraft extends DeviceBody {
  /** Another name for `assigned_user`, and the stronger one. */
  assigned_user_id?: number | null
  /** The first key carries it. */
  primary_extension_id?: number | null
  line_button_count?: number | null
  // The service takes the Wi-Fi of a phone by another way.
  wifi_network_ssid?: string | null
  wifi_security_mode?: WifiSecurity | null
  wifi_password?: string | null
}

const LONGEST_NAME = 50

export function toDeviceBody(draft: DeviceDraft): DeviceBody {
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

export function toNewDeviceBody(draft: DeviceDraft): DeviceBody {
  return { has_new_config: true, pages: 0, ...toDeviceBody(draft) }
}

/** Letters with their accents, and signs made of several characters, stay whole. */
function limitName(text: string): string {
  let name = ''
  let length = 0
  for (const { segment } of new Intl.Segmenter().segment(text)) {
    length += [...segment].length
    if (length > LONGEST_NAME) break
    name += segment
  }
  return name.trimEnd()
}
