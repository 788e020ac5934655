/*
 * Builds a dialog around the track library of a PBX, with an upload area above a list whose rows
 * can be deleted after a confirmation. The two parts share no state: an upload invalidates the
 * track records, and the list reads them through its query. The upload area only tells the dialog
 * whether it's busy, and the dialog blocks closing for that time.
 */
import { useQuery } from '@tanstack/react-query'
import { Trash2, Upload } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import type { AudioTrack } from '@/core/service/music-on-hold'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { DeleteDialog, type RecordToDelete } from '@/ui/dialog/delete-dialog'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { audioTracksQuery, deleteTrackFromLibrary } from '../hold-music-queries'
import { AudioTrackRow } from '../track-row'
import styles from './track-library.module.css'
import { AudioTrackUploadForm } from './upload-form'

interface TrackLibraryProps {
  pbxId: number
  open: boolean
  onClose: () => void
}

/** A dialog that lists all tracks of the PBX, where the user can play, upload and delete them. */
export function EditAudioTrackLibraryDialog({ pbxId, open, onClose }: TrackLibraryProps) {
  const { t } = useTranslation()
  // Kept here because the upload form knows when an upload runs, but the dialog owns the ways to
  // close. It disables both the dialog's own closing and the footer button.
  const [isUploading, setIsUploading] = useState(false)
  return (
    <ModalDialog
      appearance="kit"
      maxWidth="42rem"
      open={open}
      title={t('musicOnHold.audioTracks.title')}
      closeDisabled={isUploading}
      onClose={onClose}
      footer={
        <VantriButton variant={ButtonVariant.Default_100} disabled={isUploading} onClick={onClose}>
          {t('musicOnHold.audioTracks.close')}
        </VantriButton>
      }
    >
      <div className={styles.library}>
        <NewTrack pbxId={pbxId} onBusyChange={setIsUploading} />
        <Tracks pbxId={pbxId} />
      </div>
    </ModalDialog>
  )
}

/** A button that is replaced by the upload form while this is open. */
function NewTrack({ pbxId, onBusyChange }: { pbxId: number; onBusyChange: (isBusy: boolean) => void }) {
  const { t } = useTranslation()
  // Has three states: `undefined` until the first press, then true or false. An initial false
  // would look like a form that was just closed, and the effect below would take the focus as soon
  // as this component mounts.
  const [isOpen, setIsOpen] = useState<boolean>()
  // The container stays while its content is swapped, so the effect can find whichever button is
  // there now.
  const containerRef = useRef<HTMLDivElement>(null)
  // The pressed button disappears when the form opens or closes, so the focus moves to the new content.
  useEffect(() => {
    // The effect runs after the swap is in the DOM. It picks the first button of the form after
    // opening, and the upload button after closing.
    if (isOpen !== undefined) containerRef.current?.querySelector('button')?.focus()
  }, [isOpen])
  return (
    <div ref={containerRef}>
      {isOpen ? (
        <AudioTrackUploadForm pbxId={pbxId} onBusyChange={onBusyChange} onClose={() => setIsOpen(false)} />
      ) : (
        <VantriButton variant={ButtonVariant.Default_200} leftIcon={Upload} onClick={() => setIsOpen(true)}>
          {t('musicOnHold.audioTracks.uploadButton')}
        </VantriButton>
      )}
    </div>
  )
}

interface TrackToDelete extends RecordToDelete {
  /**
   * Required here although a track may lack it, so that every record which reaches the delete
   * dialog can be deleted.
   */
  uuid: string
}

/**
 * The delete dialog is rendered beside the query content, not inside it. It therefore stays
 * mounted when the rows give way to another state, for example to the empty state after the last
 * track is deleted.
 */
function Tracks({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  const tracks = useQuery(audioTracksQuery(pbxId))
  // The track that awaits confirmation, or `undefined` if there is none. The message and the
  // request both use this record, so they refer to the track whose button was pressed even if the
  // list changes meanwhile.
  const [toDelete, setToDelete] = useState<TrackToDelete>()
  // Ignores a track without a UUID, because the delete request names the track by its UUID and not
  // by its id. The button of such a track is disabled as well.
  const requestDeletion = ({ id, uuid, name }: AudioTrack, button: HTMLElement) =>
    uuid && setToDelete({ id, uuid, name, button })
  return (
    <>
      <QueryContent query={tracks} loading={<LoadingState title={t('musicOnHold.audioTracks.loading')} />}>
        {loadedTracks =>
          loadedTracks.length > 0 ? (
            <ul data-scrolling-list>
              {loadedTracks.map((track, index) => (
                <AudioTrackRow key={track.id} index={index} pbxId={pbxId} track={track}>
                  <IconButton
                    actionIcon={Trash2}
                    variant={IconButtonVariant.Destructive_000}
                    size="sm"
                    disabled={!track.uuid}
                    ariaLabel={`${t('musicOnHold.audioTracks.deleteAriaLabel')}: ${track.name}`}
                    tooltipText={t('musicOnHold.audioTracks.deleteAriaLabel')}
                    onClick={event => requestDeletion(track, event.currentTarget)}
                  />
                </AudioTrackRow>
              ))}
            </ul>
          ) : (
            <EmptyState title={t('musicOnHold.audioTracks.empty')} />
          )
        }
      </QueryContent>
      <DeleteDialog
        record={toDelete}
        title={t('musicOnHold.audioTracks.deleteConfirmTitle')}
        getMessage={({ name }) => t('musicOnHold.audioTracks.deleteConfirmBody', { name })}
        confirmLabel={t('musicOnHold.audioTracks.deleteConfirm')}
        cancelLabel={t('musicOnHold.audioTracks.cancel')}
        remove={({ uuid }) => deleteTrackFromLibrary(pbxId, uuid)}
        onError={failure => showApiErrorToast(failure, { title: t('musicOnHold.audioTracks.deleteFailed') })}
        onClose={() => setToDelete(undefined)}
      />
    </>
  )
}
