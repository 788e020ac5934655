/*
 * Shows a confirmation dialog whose open state lives in the shared modal state. Confirming starts
 * the mutation for the PBX of the session, and the dialog stays open until that has ended.
 */
import { useTranslation } from 'react-i18next'
import { MessagingAnalyticsEvent } from '@/core/analytics/messaging-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { useUserSession } from '@/core/session/use-user-session'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { setModalState, useModalState } from '@/ui/dialog/modal-state'
import { useMarkAllThreadsRead } from './thread-queries'

/** Asks for confirmation before all threads of all groups are marked as read. */
export function MarkAllReadModal() {
  const { t } = useTranslation()
  const { open } = useModalState('messagingMarkAllReadModal')
  // Hooks run on each render, so 0 is used while the session has no PBX.
  const pbxId = useUserSession(session => session.pbxId ?? 0)
  const { mutate, isPending } = useMarkAllThreadsRead(pbxId)
  const close = () => setModalState('messagingMarkAllReadModal', { open: false })
  const confirm = () => {
    telemetry.track(AnalyticsNamespace.MESSAGING, MessagingAnalyticsEvent.MarkAllAsRead)
    // `onSettled` also runs after a failure, so the dialog closes then too. Until then,
    // `isPending` shows it as loading.
    mutate(undefined, { onSettled: close })
  }
  return (
    <ConfirmDialog
      open={open}
      title={t('markReadModal.header')}
      message={t('markReadModal.message')}
      confirmLabel={t('markReadModal.confirmButton')}
      isLoading={isPending}
      onConfirm={confirm}
      onClose={close}
    >
      <p>{t('markReadModal.confirmText')}</p>
    </ConfirmDialog>
  )
}
