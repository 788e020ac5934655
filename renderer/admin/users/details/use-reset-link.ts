import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { appToaster, showSuccessToast } from '@/core/announcements/toasts'
import { formatApiError } from '@/core/http/api-error-details'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { getApiFamilies } from '@/core/session/use-api'
import { copyToClipboard } from '@/ui/copy/copy-to-clipboard'

/** Long enough to copy the URL by hand. */
const MANUAL_COPY_MS = 60_000

/** Requests a link for setting a new password, and copies it to the clipboard. */
export function useCopyPasswordResetLink(userId: number) {
  const { t } = useTranslation()
  const showWarning = (title: string, description: string, options: object = {}) =>
    appToaster.create({ type: 'warning', title, description, ...options })
  return useMutation({
    mutationFn: async () => unwrapResponse(await getApiFamilies().users.resetPassword(userId)).reset_url,
    onSuccess: async url => {
      if (!url) {
        showWarning(
          t('users.resetPassword.toast.missingUrlTitle'),
          t('users.resetPassword.toast.missingUrlDescription'),
        )
        return
      }
      try {
        await copyToClipboard(url)
        showSuccessToast({ message: t('users.resetPassword.toast.copiedTitle') })
      } catch {
        showWarning(
          t('users.resetPassword.toast.copyFailedTitle'),
          t('users.resetPassword.toast.manualCopyDescription', { url }),
          // The toast has a close button, so that a click can select the URL.
          { duration: MANUAL_COPY_MS, closable: true },
        )
      }
    },
    onError: failure =>
      showWarning(
        t('users.resetPassword.toast.requestFailedTitle'),
        formatApiError(failure) || t('users.resetPassword.toast.unexpectedErrorDescription'),
      ),
  })
}
