/*
 * Asks for confirmation before a sound clip is deleted and reports the outcome in a toast. The
 * shared `DeleteDialog` runs the steps, while this component supplies the texts, the request and
 * the callbacks. The parent owns the `clip` to delete and clears it in `onClose`.
 */
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { DeleteDialog, type RecordToDelete } from '@/ui/dialog/delete-dialog'
import { deleteSoundClip } from './sound-clip-queries'

interface DeleteClipDialogProps {
  clip: RecordToDelete | undefined
  onDeleted?: () => void
  onClose: () => void
}

export function DeleteSoundClipDialog({ clip, onDeleted, onClose }: DeleteClipDialogProps) {
  const { t } = useTranslation()
  return (
    <DeleteDialog
      record={clip}
      title={t('soundClips.list.deleteConfirmTitle')}
      getMessage={({ name }) => t('soundClips.list.deleteConfirmMessage', { name })}
      confirmLabel={t('soundClips.list.deleteConfirmButton')}
      cancelLabel={t('soundClips.create.cancel')}
      remove={({ id }) => deleteSoundClip(id)}
      // Trying again would fail too while the clip is in use.
      closeOnError
      onError={failure => showApiErrorToast(failure, { title: t('soundClips.list.deleteError') })}
      onDeleted={() => {
        // The toast comes before `onDeleted`, which may navigate away, as the form of a clip does.
        showSuccessToast({ message: t('soundClips.list.deleteSuccess') })
        onDeleted?.()
      }}
      onClose={onClose}
    />
  )
}
