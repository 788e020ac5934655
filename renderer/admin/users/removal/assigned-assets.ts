import type { PbxMembership } from '@/core/service/users'
import { appI18n } from '@/core/texts/app-i18n'

/** Returns "2 assigned extensions and 1 assigned device", or an empty string if there are none. */
export function formatAssignedAssets({
  assigned_extension_count: extensions = 0,
  assigned_device_count: devices = 0,
}: PbxMembership): string {
  const parts = [
    extensions > 0 && appI18n.t('users.formatAssignedAssets.extension', { count: extensions }),
    devices > 0 && appI18n.t('users.formatAssignedAssets.device', { count: devices }),
  ]
  return parts.filter(Boolean).join(appI18n.t('users.formatAssignedAssets.and'))
}
