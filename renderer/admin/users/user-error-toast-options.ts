import type { ApiErrorToastOptions } from '@/core/announcements/api-error-toast'
import { appI18n } from '@/core/texts/app-i18n'

/** Options of `showApiErrorToast` for changes to users. */
export function getUserErrorToastOptions(): Omit<ApiErrorToastOptions, 'title'> {
  return {
    byStatus: {
      403: appI18n.t('users.error.forbidden'),
      404: appI18n.t('users.toast.alreadyRemoved.description'),
    },
    defaultDescription: appI18n.t('users.resetPassword.toast.unexpectedErrorDescription'),
  }
}
