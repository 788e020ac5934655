// What is said when the service has refused to change something about a user.
import { joinMessages, readRefusal } from '@/core/http/refusal'
import { appI18n } from '@/core/texts/app-i18n'

/** What is wrong with the values is told in the service's words, everything else in ours. */
export function describeRefusal(failure: unknown): string {
  const refusal = readRefusal(failure)
  switch (refusal.status) {
    case 400:
      return joinMessages(refusal) || appI18n.t('users.resetPassword.toast.unexpectedErrorDescription')
    case 403:
      return appI18n.t('users.error.forbidden')
    case 404:
      return appI18n.t('users.toast.alreadyRemoved.description')
    default:
      return appI18n.t('users.resetPassword.toast.unexpectedErrorDescription')
  }
}
