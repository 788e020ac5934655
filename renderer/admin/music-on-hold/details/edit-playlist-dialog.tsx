/*
 * Lets the user rename a playlist in a dialog. The form starts with the current name, and a
 * successful save closes the dialog through the same callback as cancelling.
 */
import { useTranslation } from 'react-i18next'
import type { Playlist } from '@/core/service/music-on-hold'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { renamePlaylist } from '../hold-music-queries'
import { PlaylistNameField, usePlaylistNameForm } from '../playlist-name'

interface EditPlaylistDialogProps {
  pbxId: number
  playlist: Playlist
  open: boolean
  onClose: () => void
}

export function EditPlaylistDialog({ pbxId, playlist, open, onClose }: EditPlaylistDialogProps) {
  const { t } = useTranslation()
  const form = usePlaylistNameForm({
    name: playlist.name,
    // The whole playlist is passed because `renamePlaylist` also needs its type, to decide which
    // other properties the request must carry.
    save: name => renamePlaylist(pbxId, playlist, name),
    errorToast: { title: t('musicOnHold.editModal.error') },
    onSaved: onClose,
  })
  return (
    <FormDialog
      open={open}
      form={form}
      title={t('musicOnHold.editModal.title')}
      saveLabel={t('musicOnHold.editModal.submit')}
      cancelLabel={t('musicOnHold.editModal.cancel')}
      onClose={onClose}
    >
      <PlaylistNameField form={form} />
    </FormDialog>
  )
}
