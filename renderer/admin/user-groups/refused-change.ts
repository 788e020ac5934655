// What is said when the service has refused to save or delete a group.
import { isGone, readStatus } from '@/core/cache/failures'
import { readRefusal } from '@/core/http/refusal'
import { showErrorToast } from '@/core/page/toasts'
import { appI18n } from '@/core/texts/app-i18n'

const INVALID = 400
const FORBIDDEN = 403

export function tellRefusal(failure: unknown, notice: { message: string; description?: string }): void {
  if (readStatus(failure) === FORBIDDEN) {
    showErrorToast({
      message: appI18n.t('userGroups.toast.authRequiredTitle'),
      description: appI18n.t('userGroups.toast.authRequiredDescription'),
    })
  } else showErrorToast({ description: describe(failure), ...notice })
}

/** Only what is wrong with the group is the reader's business, not what else ails the service. */
function describe(failure: unknown): string | undefined {
  if (isGone(failure)) return appI18n.t('userGroups.list.deleteDialog.alreadyDeletedDescription')
  const { status, messages } = readRefusal(failure)
  if (status !== INVALID) return undefined
  return messages.map(({ field, text }) => (field ? `${field}: ${text}` : text)).join('; ')
}
