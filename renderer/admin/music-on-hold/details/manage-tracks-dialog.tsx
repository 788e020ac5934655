/*
 * Shows the tracks of a playlist and the remaining tracks of the library as two lists, with a
 * button in each row that moves the track to the other list. Nothing is moved locally: a press
 * sends a request, the playlist is invalidated, and both lists are derived again from the query
 * results. The parent owns the playlist query, while the library query runs here.
 */
import { useMutation, useQuery } from '@tanstack/react-query'
import { Check } from 'lucide-react'
import { type ReactNode, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import type { AudioTrack, Playlist } from '@/core/service/music-on-hold'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { QueryContent, type QueryContentProps } from '@/ui/placeholder/query-content'
import {
  addAudioTrackToPlaylist,
  audioTracksQuery,
  removeAudioTrackFromPlaylist,
} from '../hold-music-queries'
import { AudioTrackRow } from '../track-row'
import styles from './manage-tracks-dialog.module.css'

interface ManageTracksDialogProps {
  pbxId: number
  playlistId: number
  /**
   * The query result rather than its data, so that this dialog can also show that the playlist is
   * loading or has failed to load.
   */
  playlist: QueryContentProps<Playlist>['query']
  open: boolean
  onClose: () => void
}

/** Adds tracks from the library to a playlist, or removes them from it. Each change is saved immediately. */
export function ManageTracksDialog({ open, onClose, ...content }: ManageTracksDialogProps) {
  const { t } = useTranslation()
  return (
    <ModalDialog
      appearance="kit"
      maxWidth="42rem"
      open={open}
      title={t('musicOnHold.manageTracks.title')}
      onClose={onClose}
      footer={
        <VantriButton leftIcon={Check} onClick={onClose}>
          {t('musicOnHold.manageTracks.done')}
        </VantriButton>
      }
    >
      <TrackLists {...content} />
    </ModalDialog>
  )
}

function TrackLists({ pbxId, playlistId, playlist }: Omit<ManageTracksDialogProps, 'open' | 'onClose'>) {
  const { t } = useTranslation()
  const library = useQuery(audioTracksQuery(pbxId))
  // Limits the search for a button and the check of the focus to the two lists.
  const lists = useRef<HTMLDivElement>(null)
  // One mutation serves both directions, so a pending change disables the buttons of both lists.
  // It stays pending until the invalidation of the playlist has finished, even if the request
  // failed.
  const move = useMutation({
    mutationFn: ({ track, isAdded }: { track: AudioTrack; isAdded: boolean }) =>
      (isAdded ? addAudioTrackToPlaylist : removeAudioTrackFromPlaylist)(playlistId, track.id),
    // The track doesn't have to be moved back after a failure, because it never left its list.
    onError: (failure, { isAdded }) =>
      showApiErrorToast(failure, {
        title: t(`musicOnHold.manageTracks.${isAdded ? 'addFailed' : 'removeFailed'}`),
      }),
  })
  const assigned = playlist.data?.audio_tracks ?? []
  // With library tracks 1, 2 and 3 and track 2 in the playlist, the filter below leaves 1 and 3 as
  // available.
  const assignedIds = new Set(assigned.map(({ id }) => id))

  // The pressed button disappears when its track moves to the other list. The focus follows the track.
  const movedTrackId = useRef<number>(undefined)
  // Runs after every render, because the new button appears in some later render, once the
  // playlist has changed. If the focus is already on something in the lists, it stays there.
  // Before the first press, the selector looks for the id `undefined` and finds nothing.
  useEffect(() => {
    const button = lists.current?.querySelector<HTMLElement>(`[data-track="${movedTrackId.current}"]`)
    if (button && !lists.current?.contains(document.activeElement)) button.focus()
  })
  // `isAdded` tells what a press does, not where the track is now: it's true for rows of the
  // library and false for rows of the playlist.
  const renderTrack = (track: AudioTrack, isAdded: boolean) => {
    const action = t(`musicOnHold.manageTracks.${isAdded ? 'add' : 'remove'}`)
    return (
      <AudioTrackRow key={track.id} pbxId={pbxId} track={track}>
        <VantriButton
          size="sm"
          variant={isAdded ? ButtonVariant.Default_200 : ButtonVariant.Destructive_200}
          aria-label={`${action} ${track.name}`}
          data-track={track.id}
          disabled={move.isPending}
          onClick={() => {
            movedTrackId.current = track.id
            move.mutate({ track, isAdded })
          }}
        >
          {action}
        </VantriButton>
      </AudioTrackRow>
    )
  }
  return (
    <QueryContent query={playlist}>
      {() => (
        <QueryContent query={library}>
          {libraryTracks => {
            // An empty result has two meanings, which the size of the library tells apart below:
            // nothing has been uploaded, or the playlist already contains everything.
            const available = libraryTracks.filter(({ id }) => !assignedIds.has(id))
            return (
              <div ref={lists} className={styles.lists}>
                <TrackList
                  title={t('musicOnHold.manageTracks.inPlaylistTitle')}
                  emptyText={t('musicOnHold.manageTracks.noneAssigned')}
                >
                  {assigned.map(track => renderTrack(track, false))}
                </TrackList>
                <TrackList
                  title={t('musicOnHold.manageTracks.availableTitle')}
                  emptyText={t(
                    `musicOnHold.manageTracks.${libraryTracks.length === 0 ? 'noTracksUploaded' : 'allAdded'}`,
                  )}
                >
                  {available.map(track => renderTrack(track, true))}
                </TrackList>
              </div>
            )
          }}
        </QueryContent>
      )}
    </QueryContent>
  )
}

function TrackList({
  title,
  emptyText,
  children,
}: {
  title: string
  emptyText: string
  /**
   * An array, so that its length tells whether there are rows. An empty list shows its text
   * instead of an empty `ul`.
   */
  children: ReactNode[]
}) {
  return (
    <section className={styles.list} aria-label={title}>
      <h3>{title}</h3>
      {children.length > 0 ? <ul>{children}</ul> : <em>{emptyText}</em>}
    </section>
  )
}
