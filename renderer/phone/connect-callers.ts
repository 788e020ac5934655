import { getDefaultStore } from 'jotai'
import { callListAtom, getCall } from '@/telephony/calls/call-list'
import { isOutsideCaller } from '@/telephony/phone/outside-callers'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { getCallerLabel } from './caller-identity'

/**
 * Connects the remote parties of these calls with each other. If several of them are callers from outside, the user must
 * confirm it, because patients would hear each other. The question disappears if one of them hangs up.
 */
export function connectCallers(
  callUuids: readonly string[],
  connect: (callUuids: readonly string[]) => unknown,
): void {
  const calls = callUuids.flatMap(callUuid => getCall(callUuid) ?? [])
  if (calls.filter(isOutsideCaller).length < 2) {
    connect(callUuids)
    return
  }
  const callerNames = calls.map(call => getCallerLabel(call)).join(' & ')
  const closeQuestion = openConfirmationDialog({
    getTexts: t => ({
      message: t('webPhoneExtras.connectCallers.question', { replace: { callerNames } }),
      confirmText: t('webPhoneExtras.connectCallers.confirm'),
      cancelText: t('webPhoneExtras.connectCallers.cancel'),
    }),
    isDestructive: true,
    onConfirm: () => {
      // The button can still be clicked while the dialog fades out.
      if (callUuids.every(getCall)) connect(callUuids)
    },
  })
  const unsubscribe = getDefaultStore().sub(callListAtom, () => {
    if (callUuids.every(getCall)) return
    unsubscribe()
    closeQuestion()
  })
}
