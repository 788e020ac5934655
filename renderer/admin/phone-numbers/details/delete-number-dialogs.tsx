import { useMutation } from '@tanstack/react-query'
import { type RefObject, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { AppRoute } from '@/core/page/app-route'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { type BlockedDeletion, readBlockedDeletion } from '../../deletion/blocked-deletion'
import { BlockedDeletionDialog } from '../../deletion/blocked-deletion-dialog'
import { deletePhoneNumberRecord } from '../number-queries'

interface DeleteNumberDialogsProps {
  numberId: number
  open: boolean
  onClose: () => void
  /** The button that opened the dialog. */
  buttonRef: RefObject<HTMLButtonElement | null>
}

/** Asks for confirmation and deletes a number. If it is still in use, a second dialog lists what uses it. */
export function DeletePhoneNumberDialogs({ numberId, open, onClose, buttonRef }: DeleteNumberDialogsProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const [blocked, setBlocked] = useState<BlockedDeletion>()
  const deletion = useMutation({
    mutationFn: () => deletePhoneNumberRecord(numberId),
    onSuccess: () => showSuccessToast({ message: t('phoneNumbers.detail.toast.deleteSuccess') }),
    onError: failure => {
      const blockedDeletion = readBlockedDeletion(failure)
      if (!blockedDeletion)
        return showApiErrorToast(failure, { title: t('phoneNumbers.detail.toast.deleteFailed') })
      setBlocked(blockedDeletion)
      onClose()
    },
  })
  return (
    <>
      <ConfirmDialog
        open={open}
        isDestructive
        title={t('phoneNumbers.detail.deleteTitle')}
        message={t('phoneNumbers.detail.deleteConfirmation')}
        confirmLabel={t('phoneNumbers.detail.deleteButton')}
        cancelLabel={t('phoneNumbers.edit.cancel')}
        isLoading={deletion.isPending}
        onConfirm={() =>
          deletion.mutate(undefined, {
            onSuccess: () => {
              onClose()
              navigate(AppRoute.PHONE_NUMBERS)
            },
          })
        }
        onClose={onClose}
      />
      <BlockedDeletionDialog
        title={t('phoneNumbers.detail.deleteBlockedTitle')}
        description={t('phoneNumbers.detail.deleteBlockedDescription')}
        deletion={blocked}
        finalFocusEl={() => buttonRef.current}
        onClose={() => setBlocked(undefined)}
      />
    </>
  )
}
