import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { Link, useParams } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { playlistsQuery } from '@/core/records/playlists'
import { useUserSession } from '@/core/session/use-user-session'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { PlaylistDetails } from './details/playlist-details'
import { playlistQuery } from './hold-music-queries'
import styles from './playlist-page.module.css'

/** Shows a playlist with its tracks. */
export function PlaylistPage() {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  const playlistId = Number(useParams().playlistId)
  return (
    <div className={styles.page}>
      <Link to={AppRoute.MUSIC_ON_HOLD} className={styles.back}>
        {t('musicOnHold.detail.backToList')}
      </Link>
      {pbxId !== undefined &&
        (Number.isInteger(playlistId) ? (
          <ExistingPlaylist key={playlistId} pbxId={pbxId} playlistId={playlistId} />
        ) : (
          <PlaylistNotFound />
        ))}
    </div>
  )
}

/** Shows the data from the list of playlists until the tracks have loaded, or if loading them fails. */
function ExistingPlaylist({ pbxId, playlistId }: { pbxId: number; playlistId: number }) {
  const { t } = useTranslation()
  const playlist = useQuery(playlistQuery(pbxId, playlistId))
  const list = useQuery({ ...playlistsQuery(pbxId), refetchOnMount: 'always' })
  const playlistInList = list.data?.find(({ id }) => id === playlistId)
  // The link may name a playlist of another PBX that the user can access.
  const isOfOtherPbx = list.isFetchedAfterMount && list.isSuccess && !playlistInList
  if (isOfOtherPbx) return <PlaylistNotFound />
  // For built-in playlists, only the list reports which one is the default.
  const mergedPlaylist = playlistInList
    ? { ...playlistInList, ...playlist.data, is_default: playlistInList.is_default }
    : playlist.data
  return (
    <QueryContent
      query={{ ...playlist, data: mergedPlaylist }}
      loading={<LoadingState title={t('musicOnHold.detail.loading')} />}
      notFound={<PlaylistNotFound />}
    >
      {loadedPlaylist => <PlaylistDetails pbxId={pbxId} playlist={loadedPlaylist} tracks={playlist} />}
    </QueryContent>
  )
}

function PlaylistNotFound() {
  const { t } = useTranslation()
  return <EmptyState title={t('musicOnHold.detail.notFound')} />
}
