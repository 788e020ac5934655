import { appI18n } from '@/core/texts/app-i18n'

const TOAST_MS = 6_000

/** The toast for a 403 that an expired session may have caused. */
export function getSessionExpiredToast() {
  return {
    message: appI18n.t('userGroups.toast.authRequiredTitle'),
    description: appI18n.t('userGroups.toast.authRequiredDescription'),
    duration: TOAST_MS,
  }
}
