import { ListMusic, Trash2 } from 'lucide-react'
import { type MouseEvent, type ReactNode, useId, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { generatePath, Link, useNavigate } from 'react-router'
import { UNDONE_BY_SECOND_CLICK } from '@/core/page/accidental-clicks'
import { AppRoute } from '@/core/page/app-route'
import { isBuiltInPlaylist, isPlayablePlaylist } from '@/core/records/playlists'
import type { Playlist } from '@/core/service/music-on-hold'
import { formatDate } from '@/core/texts/moments'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { useMarkHorizontalOverflow } from '@/ui/list/horizontal-overflow'
import { shouldRowIgnoreClick } from '@/ui/list/scrolling-table'
import { SoundPreviewButton } from '../../audio/sound-preview'
import { PlaylistStatusBadge } from '../playlist-status-badge'
import { getPlaylistStreamUrl } from '../playlist-stream-url'
import { DefaultPlaylistSwitch } from './default-switch'
import styles from './playlist-table.module.css'

interface PlaylistTableProps {
  title: string
  playlists: readonly Playlist[]
  /** Whether a change of the default playlist is pending. */
  isSettingDefault: boolean
  onMakeDefault: (playlist: Playlist) => void
  /** Omitted for built-in playlists, which can't be deleted. */
  onDelete?: (playlist: Playlist, button: HTMLElement) => void
}

export function PlaylistTable({
  title,
  playlists,
  isSettingDefault,
  onMakeDefault,
  onDelete,
}: PlaylistTableProps) {
  const { t } = useTranslation()
  const titleId = useId()
  const scroller = useRef<HTMLDivElement>(null)
  useMarkHorizontalOverflow(scroller)
  return (
    <section aria-labelledby={titleId} className={styles.section}>
      <h3 id={titleId}>{title}</h3>
      <div ref={scroller} className={styles.scroller} data-scrolling-list>
        <table aria-labelledby={titleId} className={styles.table}>
          <thead>
            <tr>
              <th scope="col">{t('musicOnHold.list.columnName')}</th>
              <th scope="col">{t('musicOnHold.list.columnDefault')}</th>
              <th scope="col">{t('musicOnHold.list.columnTracks')}</th>
              <th scope="col">{t('musicOnHold.list.columnPlayer')}</th>
              <th scope="col">{t('musicOnHold.list.columnUpdated')}</th>
              {onDelete && (
                <th scope="col" data-column="actions">
                  {t('musicOnHold.list.columnActions')}
                </th>
              )}
            </tr>
          </thead>
          <tbody>
            {playlists.map((playlist, index) => (
              <PlaylistRow key={playlist.id} index={index} playlist={playlist}>
                <td>
                  <DefaultPlaylistSwitch
                    playlist={playlist}
                    isBusy={isSettingDefault}
                    onMakeDefault={onMakeDefault}
                  />
                </td>
                <td>{formatTrackCount(playlist)}</td>
                <td>
                  <Preview playlist={playlist} />
                </td>
                <td>{formatDate(playlist.updated_at)}</td>
                {onDelete && (
                  <td data-column="actions">
                    <IconButton
                      actionIcon={Trash2}
                      variant={IconButtonVariant.Destructive_000}
                      size="sm"
                      tooltipText={t('musicOnHold.list.deleteAriaLabelNamed', { name: playlist.name })}
                      onClick={event => onDelete(playlist, event.currentTarget)}
                    />
                  </td>
                )}
              </PlaylistRow>
            ))}
          </tbody>
        </table>
      </div>
    </section>
  )

  function formatTrackCount({ type, track_count: count }: Playlist): string {
    return type === 'stream'
      ? t('musicOnHold.list.streaming')
      : `${count ?? '—'} ${t('musicOnHold.list.tracksLabel')}`
  }
}

interface PlaylistRowProps {
  index: number
  playlist: Playlist
  children: ReactNode
}

/** A click on the row opens the playlist, unless it hits one of the row's controls. */
function PlaylistRow({ index, playlist, children }: PlaylistRowProps) {
  const navigate = useNavigate()
  const path = generatePath(AppRoute.PLAYLIST, { playlistId: String(playlist.id) })
  const openPlaylist = (event: MouseEvent) => {
    if (!shouldRowIgnoreClick(event)) navigate(path)
  }
  return (
    <tr data-index={index} {...UNDONE_BY_SECOND_CLICK} onClick={openPlaylist}>
      <td>
        <span className={styles.name}>
          <ListMusic size={16} aria-hidden />
          <Link to={path}>{playlist.name}</Link>
          {isBuiltInPlaylist(playlist) && <PlaylistStatusBadge kind="system" />}
          {!isPlayablePlaylist(playlist) && <PlaylistStatusBadge kind="notPlayable" />}
        </span>
      </td>
      {children}
    </tr>
  )
}

function Preview({ playlist }: { playlist: Playlist }) {
  const { t } = useTranslation()
  const address = getPlaylistStreamUrl(playlist)
  if (address) {
    return (
      <SoundPreviewButton
        query={{ queryKey: ['stream', address], queryFn: async () => address }}
        soundName={playlist.name}
      />
    )
  }
  const textKey = playlist.track_count ? 'previewInDetail' : 'noPreview'
  return <em className={styles.muted}>{t(`musicOnHold.list.${textKey}`)}</em>
}
