import { formatApiError, readApiErrorDetails } from '@/core/http/api-error-details'
import { appI18n } from '@/core/texts/app-i18n'
import { type ErrorToastOptions, showErrorToast } from './toasts'

interface RefusalToastOptions {
  title: string
  /** Descriptions or whole toasts by response status. They replace the message of the service. */
  byStatus?: Record<number, string | ErrorToastOptions>
  /** The description if the response contains no message. */
  otherwise?: string
}

/** Shows why the service rejected a change, or that the request failed. */
export function showApiErrorToast(
  failure: unknown,
  { title, byStatus = {}, otherwise = appI18n.t('common.genericError') }: RefusalToastOptions,
): void {
  const { status } = readApiErrorDetails(failure)
  const description = byStatus[status] ?? (formatApiError(failure) || otherwise)
  showErrorToast({
    message: title,
    ...(typeof description === 'string' ? { description } : description),
  })
}
