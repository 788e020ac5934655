import { appI18n } from '@/core/texts/app-i18n'

/** Options of `showApiErrorToast` for changes to users. */
export function getUserErrorToastOptions() {
  return {
    byStatus: {
      403: appI18n.t('users.error.forbidden'),
      404: appI18n.t('users.toast.alreadyRemoved.description'),
    },
    otherwise: appI18n.t('users.resetPassword.toast.unexpectedErrorDescription'),
  }
}
