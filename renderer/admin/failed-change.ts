import { joinMessages, readRefusal } from '@/core/http/refusal'
import { showErrorToast } from '@/core/page/toasts'
import { appI18n } from '@/core/texts/app-i18n'

interface FailureWords {
  message: string
  /** Where the service doesn't say why. */
  reason?: string
}

/** Why the service has refused a change, in its own words, or that it couldn't be asked. */
export function tellFailure(
  failure: unknown,
  { message, reason = appI18n.t('common.genericError') }: FailureWords,
): void {
  showErrorToast({ message, description: joinMessages(readRefusal(failure)) || reason })
}
