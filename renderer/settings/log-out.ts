import { logout } from '@/core/session/logout'
import { spendRefreshToken } from '@/core/session/token-refresh'
import { hasUnsavedWorkInAnyTab } from '@/core/session/unsaved-work'
import { loadIndexedDbRecords, RecordDatabaseName } from '@/core/storage/indexed-db-records'
import { hasMessageDraft } from '@/inbox/texts/message-drafts'
import { waitUntilTextsAreSentOrStored } from '@/inbox/texts/stored-texts'
import { leaveQueuesBeforeSignOut } from '@/telephony/agent-queue/leave-queues'
import { isAnyTabOnCall } from '@/telephony/calls/other-tabs'
import { confirmLossOfChanges } from '@/ui/dialog/confirm-loss-of-changes'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'

/**
 * Logs the user out in all tabs, after a confirmation if that would discard unsaved work or unsent texts, or end a call.
 */
export async function confirmAndLogOut(): Promise<void> {
  // A text that was sent a moment ago would count as unsaved work.
  await waitUntilTextsAreSentOrStored()
  if (await hasUnsavedWorkInAnyTab()) confirmLossOfChanges(logOutAfterTextsConfirmation)
  else await logOutAfterTextsConfirmation()
}

async function logOutAfterTextsConfirmation(): Promise<void> {
  const logOut = () =>
    logOutAfterCallConfirmation(async () => {
      await leaveQueuesBeforeSignOut()
      spendRefreshToken()
      logout()
    })
  const unsentTexts = await loadIndexedDbRecords(RecordDatabaseName.UnsentTexts).catch(() => [])
  if (unsentTexts.length === 0 && !hasMessageDraft()) return logOut()
  openConfirmationDialog({
    getTexts: t => ({
      message: t('logOutWithUnsentTexts.message'),
      confirmText: t('logOutDuringCall.confirm'),
      cancelText: t('logOutDuringCall.cancel'),
    }),
    isDestructive: true,
    onConfirm: logOut,
  })
}

/** Calls `logOut`. If any tab has a call, the user must confirm first, since logging out ends the calls of all tabs. */
export async function logOutAfterCallConfirmation(logOut: () => void): Promise<void> {
  if (!(await isAnyTabOnCall())) return logOut()
  openConfirmationDialog({
    getTexts: t => ({
      title: t('logOutDuringCall.title'),
      message: t('logOutDuringCall.message'),
      confirmText: t('logOutDuringCall.confirm'),
      cancelText: t('logOutDuringCall.cancel'),
    }),
    isDestructive: true,
    onConfirm: logOut,
  })
}
