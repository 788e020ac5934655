import { useMutation } from '@tanstack/react-query'
import { type RefObject, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { isNotFoundError } from '@/core/cache/failures'
import { changeRecord } from '@/core/records/changes'
import { getApiFamilies } from '@/core/session/use-api'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { useLastNonEmpty } from '@/ui/dialog/use-last-non-empty'
import { type BlockedDeletion, readBlockedDeletion } from '../../deletion/blocked-deletion'
import { BlockedDeletionDialog } from '../../deletion/blocked-deletion-dialog'
import { EmergencyAlertRecipientWarning } from '../../deletion/emergency-alert-warning'

interface SwitchboardToDelete {
  id: number
  name?: string | undefined
  uuid?: string | undefined
}

interface DeleteSwitchboardDialogProps {
  switchboard: SwitchboardToDelete | undefined
  /** The button that opened the dialog. */
  buttonRef: RefObject<HTMLElement | null>
  finalFocusEl?: () => HTMLElement | null
  onClose: () => void
  onDeleted: () => void
}

/** Deletes the extension of a switchboard, and with it the drawing. */
export function DeleteSwitchboardDialog({
  switchboard,
  buttonRef,
  finalFocusEl,
  onClose,
  onDeleted,
}: DeleteSwitchboardDialogProps) {
  const { t } = useTranslation()
  const shownSwitchboard = useLastNonEmpty(switchboard)
  const [blocked, setBlocked] = useState<BlockedDeletion>()
  const handleDeleted = () => {
    onClose()
    onDeleted()
  }
  const deletion = useMutation({
    mutationFn: ({ id }: SwitchboardToDelete) =>
      changeRecord('extension', getApiFamilies().extensions.deleteExtension(id)),
    onSuccess: handleDeleted,
    onError: failure => {
      if (isNotFoundError(failure)) return handleDeleted()
      const blockedDeletion = readBlockedDeletion(failure)
      if (blockedDeletion) {
        setBlocked(blockedDeletion)
        return onClose()
      }
      showApiErrorToast(failure, { title: t('extensions.toast.deleteFailed') })
    },
  })
  return (
    <>
      <ConfirmDialog
        open={switchboard !== undefined}
        isDestructive
        title={t('switchboard.dialogs.deleteSwitchboard.title')}
        message={
          shownSwitchboard?.name
            ? t('switchboard.dialogs.deleteSwitchboard.bodyWithName', { name: shownSwitchboard.name })
            : t('switchboard.dialogs.deleteSwitchboard.bodyWithId', { id: shownSwitchboard?.id })
        }
        confirmLabel={t('switchboard.dialogs.deleteSwitchboard.confirm')}
        cancelLabel={t('switchboard.dialogs.deleteSwitchboard.cancel')}
        isLoading={deletion.isPending}
        {...(finalFocusEl && { finalFocusEl })}
        onConfirm={() => switchboard && deletion.mutate(switchboard)}
        onClose={onClose}
      >
        <p>{t('switchboard.dialogs.deleteSwitchboard.warning')}</p>
        <EmergencyAlertRecipientWarning uuid={shownSwitchboard?.uuid} />
      </ConfirmDialog>
      <BlockedDeletionDialog
        title={t('extensions.deleteDialog.blockedTitle')}
        description={t('extensions.deleteDialog.blockedDescription')}
        deletion={blocked}
        finalFocusEl={() => buttonRef.current}
        onClose={() => setBlocked(undefined)}
      />
    </>
  )
}
