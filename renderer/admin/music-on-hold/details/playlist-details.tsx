/*
 * Renders the name, the general facts and the tracks of a playlist, and hosts the dialogs for
 * renaming it and managing its tracks. The facts come from the playlist record, while the tracks
 * come from a separate query result that is also handed to the dialog for managing them. Local
 * state holds whether each dialog is open. Built-in playlists get no editing controls.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { isBuiltInPlaylist } from '@/core/records/playlists'
import type { Playlist } from '@/core/service/music-on-hold'
import { formatDateTime } from '@/core/texts/moments'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { DetailRow, DetailRows } from '@/ui/card/detail-rows'
import { DetailSection } from '@/ui/card/detail-section'
import { CopyableText } from '@/ui/copy/copyable-text'
import { QueryContent, type QueryContentProps } from '@/ui/placeholder/query-content'
import { PlaylistStatusBadge } from '../playlist-status-badge'
import { AudioTrackRow } from '../track-row'
import { EditPlaylistDialog } from './edit-playlist-dialog'
import { ManageTracksDialog } from './manage-tracks-dialog'
import styles from './playlist-details.module.css'

interface PlaylistDetailsProps {
  /**
   * Passed on to the track rows and both dialogs, whose cached queries are kept per PBX.
   */
  pbxId: number
  /**
   * Supplies the heading, the facts and the name that the rename form starts with.
   */
  playlist: Playlist
  /** The query for the playlist with its tracks. `playlist` may be known before this query succeeds. */
  tracks: QueryContentProps<Playlist>['query']
}

/**
 * The header and the facts render at once, and only the track section waits for the query.
 * Optional facts get a row only if they are present. `active` is compared with `undefined` instead
 * of being tested for truth, so that an inactive playlist still shows its row with a "no".
 */
export function PlaylistDetails({ pbxId, playlist, tracks }: PlaylistDetailsProps) {
  const { t } = useTranslation()
  // The buttons here set these flags to true, and the dialogs can only ask for a reset through
  // `onClose`.
  const [isEditing, setIsEditing] = useState(false)
  const [isManaging, setIsManaging] = useState(false)
  // The buttons and the dialogs they open depend on the same check, so a built-in playlist offers
  // no way into either dialog.
  const isOwn = !isBuiltInPlaylist(playlist)
  // Loaded tracks win over the count in the record, and 0 is the last resort. With a `track_count`
  // of 5, the title shows 5 at first, then 4 if the query returns four tracks. An empty loaded
  // list gives 0 rather than falling back to the record, because `??` skips only null and
  // undefined.
  const count = tracks.data?.audio_tracks?.length ?? playlist.track_count ?? 0
  // The rows for the default and the active state share this one pair of texts.
  const formatYesNo = (isTrue: boolean) => t(`musicOnHold.detail.default${isTrue ? 'Yes' : 'No'}`)
  return (
    <>
      <header className={styles.header}>
        <h2>{playlist.name}</h2>
        {playlist.is_default && <PlaylistStatusBadge kind="default" />}
        {!isOwn && <PlaylistStatusBadge kind="system" />}
        {isOwn && (
          <VantriButton className={styles.edit} onClick={() => setIsEditing(true)}>
            {t('musicOnHold.detail.editButton')}
          </VantriButton>
        )}
      </header>
      <DetailSection title={t('musicOnHold.detail.generalTitle')}>
        <DetailRows>
          <DetailRow label={t('musicOnHold.detail.nameLabel')}>{playlist.name}</DetailRow>
          <DetailRow label={t('musicOnHold.detail.typeLabel')}>
            {t(playlist.type === 'stream' ? 'musicOnHold.list.streaming' : 'musicOnHold.detail.typeList')}
          </DetailRow>
          <DetailRow label={t('musicOnHold.detail.defaultLabel')}>
            {formatYesNo(playlist.is_default)}
          </DetailRow>
          {playlist.active !== undefined && (
            <DetailRow label={t('musicOnHold.detail.activeLabel')}>{formatYesNo(playlist.active)}</DetailRow>
          )}
          <DetailRow label={t('musicOnHold.detail.idLabel')}>{playlist.id}</DetailRow>
          {playlist.uuid && (
            <DetailRow label={t('musicOnHold.detail.uuidLabel')}>
              <CopyableText value={playlist.uuid} />
            </DetailRow>
          )}
          {playlist.created_at && (
            <DetailRow label={t('musicOnHold.detail.createdLabel')}>
              {formatDateTime(playlist.created_at)}
            </DetailRow>
          )}
          {playlist.updated_at && (
            <DetailRow label={t('musicOnHold.detail.updatedLabel')}>
              {formatDateTime(playlist.updated_at)}
            </DetailRow>
          )}
        </DetailRows>
      </DetailSection>
      <DetailSection
        title={`${t('musicOnHold.detail.audioTracksTitle')} (${count})`}
        areActionsAlwaysVisible
        actions={
          isOwn && (
            <VantriButton size="sm" variant={ButtonVariant.Default_200} onClick={() => setIsManaging(true)}>
              {t('musicOnHold.detail.manageTracksButton')}
            </VantriButton>
          )
        }
      >
        <QueryContent query={tracks}>
          {({ audio_tracks: audioTracks }) =>
            audioTracks?.length ? (
              <ul>
                {audioTracks.map(track => (
                  <AudioTrackRow key={track.id} pbxId={pbxId} track={track} />
                ))}
              </ul>
            ) : (
              <em className={styles.none}>{t('musicOnHold.detail.noAudioTracks')}</em>
            )
          }
        </QueryContent>
      </DetailSection>
      {isOwn && (
        <>
          <EditPlaylistDialog
            pbxId={pbxId}
            playlist={playlist}
            open={isEditing}
            onClose={() => setIsEditing(false)}
          />
          <ManageTracksDialog
            pbxId={pbxId}
            playlist={tracks}
            playlistId={playlist.id}
            open={isManaging}
            onClose={() => setIsManaging(false)}
          />
        </>
      )}
    </>
  )
}
