import { hasUnsavedWork } from '@/core/page/unsaved-work'
import { logout } from '@/core/session/logout'
import { appI18n } from '@/core/texts/app-i18n'
import { leaveQueues } from '@/telephony/agent-queue/leave-queues'
import { isAnyTabOnCall } from '@/telephony/calls/other-tabs'
import { askToConfirm } from '@/ui/dialog/confirmation'

/** The way out for menus and settings. Every tab goes with it, and whatever is half written there. */
export async function askToLogOut(): Promise<void> {
  const logOut = () => askToEndCalls(() => leaveQueues().then(logout))
  if (!(await hasUnsavedWork())) return logOut()
  askToConfirm({
    title: appI18n.t('unsavedChangesDialog.title'),
    message: appI18n.t('unsavedChangesDialog.body'),
    confirmText: appI18n.t('unsavedChangesDialog.discard'),
    cancelText: appI18n.t('unsavedChangesDialog.stay'),
    isDestructive: true,
    onConfirm: logOut,
  })
}

/** For a sign-out, which ends the calls of every tab: whoever has one is asked first. */
export async function askToEndCalls(logOut: () => void): Promise<void> {
  if (!(await isAnyTabOnCall())) return logOut()
  askToConfirm({
    title: appI18n.t('logOutDuringCall.title'),
    message: appI18n.t('logOutDuringCall.message'),
    confirmText: appI18n.t('logOutDuringCall.confirm'),
    cancelText: appI18n.t('logOutDuringCall.cancel'),
    isDestructive: true,
    onConfirm: logOut,
  })
}
