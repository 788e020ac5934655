import { formatApiError, readApiErrorDetails } from '@/core/http/api-error-details'
import { appI18n } from '@/core/texts/app-i18n'
import { type ErrorToastOptions, showErrorToast } from './toasts'

export interface ApiErrorToastOptions {
  title: string
  /** Descriptions or whole toasts by response status. They replace the message of the service. */
  byStatus?: Record<number, string | ErrorToastOptions>
  /** The description if the response contains no message. */
  defaultDescription?: string
}

/** Shows why the service rejected a change, or that the request failed. */
export function showApiErrorToast(
  failure: unknown,
  { title, byStatus = {}, defaultDescription = appI18n.t('common.genericError') }: ApiErrorToastOptions,
): void {
  const { status } = readApiErrorDetails(failure)
  const description = byStatus[status] ?? (formatApiError(failure) || defaultDescription)
  showErrorToast({
    message: title,
    ...(typeof description === 'string' ? { description } : description),
  })
}
