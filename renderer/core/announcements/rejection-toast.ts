import { formatRejection, readRejection } from '@/core/http/rejection'
import { appI18n } from '@/core/texts/app-i18n'
import { type ErrorNotice, showErrorToast } from './toasts'

interface RefusalToastOptions {
  title: string
  /** Descriptions or whole toasts by response status. They replace the message of the service. */
  byStatus?: Record<number, string | ErrorNotice>
  /** The description if the response contains no message. */
  otherwise?: string
}

/** Shows why the service rejected a change, or that the request failed. */
export function showRejectionToast(
  failure: unknown,
  { title, byStatus = {}, otherwise = appI18n.t('common.genericError') }: RefusalToastOptions,
): void {
  const { status } = readRejection(failure)
  const description = byStatus[status] ?? (formatRejection(failure) || otherwise)
  showErrorToast({
    message: title,
    ...(typeof description === 'string' ? { description } : description),
  })
}
