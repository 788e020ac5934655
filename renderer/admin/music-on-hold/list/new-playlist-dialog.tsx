import { useTranslation } from 'react-i18next'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { createPlaylist } from '../hold-music-queries'
import { PlaylistNameField, usePlaylistNameForm } from '../playlist-name'

interface NewPlaylistDialogProps {
  pbxId: number
  open: boolean
  onClose: () => void
}

export function NewPlaylistDialog({ pbxId, open, onClose }: NewPlaylistDialogProps) {
  const { t } = useTranslation()
  const form = usePlaylistNameForm({
    name: '',
    save: name => createPlaylist(pbxId, name),
    errorToast: {
      title: t('musicOnHold.list.error'),
      defaultDescription: t('musicOnHold.list.createFailed'),
    },
    onSaved: onClose,
  })
  return (
    <FormDialog
      open={open}
      form={form}
      title={t('musicOnHold.createModal.title')}
      saveLabel={t('musicOnHold.createModal.submit')}
      cancelLabel={t('musicOnHold.createModal.cancel')}
      onClose={onClose}
    >
      <PlaylistNameField form={form} />
    </FormDialog>
  )
}
