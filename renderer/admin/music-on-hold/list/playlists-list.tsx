import { useMutation, useQuery } from '@tanstack/react-query'
import { ListMusic, Music, SearchX } from 'lucide-react'
import { useId, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { useClientSideRecordList } from '@/core/cache/record-list'
import { normalizeForSearch } from '@/core/formats/text'
import { isBuiltInPlaylist, playlistsQuery } from '@/core/records/playlists'
import type { Playlist } from '@/core/service/music-on-hold'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { DeleteDialog, type RecordToDelete } from '@/ui/dialog/delete-dialog'
import { ListToolbar } from '@/ui/list/list-toolbar'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { SearchInput } from '@/ui/search/search-input'
import { AlertBanner } from '@/ui/text/alert-banner'
import { deletePlaylist, setAsDefaultPlaylist } from '../hold-music-queries'
import { EditAudioTrackLibraryDialog } from '../library/track-library'
import { NewPlaylistDialog } from './new-playlist-dialog'
import { PlaylistTable } from './playlist-table'
import styles from './playlists-list.module.css'

interface PlaylistToDelete extends RecordToDelete {
  isDefault: boolean
}

const PAGE_SIZES = [25, 50, 100]
const readText = ({ name, id }: Playlist) => `${name}\n${id}`

/** Lists the playlists of the PBX in pages, and below them those that the service offers to all customers. */
export function PlaylistsList({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  const titleId = useId()
  const playlists = useQuery(playlistsQuery(pbxId))
  const ownPlaylists = useMemo(
    () => playlists.data?.filter(playlist => !isBuiltInPlaylist(playlist)),
    [playlists.data],
  )
  const list = useClientSideRecordList({ query: playlists, records: ownPlaylists, readText })
  const normalizedSearch = normalizeForSearch(list.search.trim())
  const builtInPlaylists =
    playlists.data?.filter(
      entry => isBuiltInPlaylist(entry) && normalizeForSearch(readText(entry)).includes(normalizedSearch),
    ) ?? []
  const [isCreating, setIsCreating] = useState(false)
  const [isLibraryOpen, setIsLibraryOpen] = useState(false)
  const [toDelete, setToDelete] = useState<PlaylistToDelete>()
  const setDefault = useMutation({
    mutationFn: ({ id }: Playlist) => setAsDefaultPlaylist(pbxId, id),
    onError: failure =>
      showApiErrorToast(failure, {
        title: t('musicOnHold.list.error'),
        defaultDescription: t('musicOnHold.list.defaultFailed'),
      }),
  })
  const tableProps = {
    isSettingDefault: setDefault.isPending,
    onMakeDefault: (playlist: Playlist) => setDefault.mutate(playlist),
  }
  const { rows = [], total, pageSize, page } = list
  return (
    <section aria-labelledby={titleId} className={styles.page}>
      <header className={styles.header}>
        <h2 id={titleId}>{t('musicOnHold.list.title')}</h2>
        <SearchInput
          className={styles.search}
          inputLabel={t('musicOnHold.list.searchPlaceholder')}
          placeholder={t('musicOnHold.list.searchPlaceholder')}
          value={list.search}
          onChange={({ label }) => list.setSearch(label)}
        />
        <VantriButton
          variant={ButtonVariant.Default_200}
          leftIcon={Music}
          onClick={() => setIsLibraryOpen(true)}
        >
          {t('musicOnHold.list.manageTracksButton')}
        </VantriButton>
        <VantriButton onClick={() => setIsCreating(true)}>{t('musicOnHold.list.createButton')}</VantriButton>
      </header>
      <QueryContent query={playlists} loading={<LoadingState title={t('musicOnHold.list.loading')} />}>
        {() => (
          <>
            {rows.length > 0 && (
              <PlaylistTable
                {...tableProps}
                title={t('musicOnHold.list.myPlaylists')}
                playlists={rows}
                onDelete={({ id, name, is_default: isDefault }, button) =>
                  setToDelete({ id, name, isDefault, button })
                }
              />
            )}
            <ListToolbar
              size="sm"
              showToolbar={total > 0}
              showRecordRange
              pageSizeOptions={PAGE_SIZES}
              pageSize={pageSize === Number.POSITIVE_INFINITY ? 'All' : pageSize}
              onPageSizeChange={size => list.setPageSize(size === 'All' ? Number.POSITIVE_INFINITY : size)}
              currentPage={page}
              totalCount={total}
              onPageChange={list.setPage}
              t={t}
              i18nPrefix="users.list.pagination"
            />
            {builtInPlaylists.length > 0 && (
              <PlaylistTable
                {...tableProps}
                title={t('musicOnHold.list.systemPlaylists')}
                playlists={builtInPlaylists}
              />
            )}
            {total + builtInPlaylists.length === 0 && <NoPlaylists isSearching={list.search.trim() !== ''} />}
          </>
        )}
      </QueryContent>
      <NewPlaylistDialog pbxId={pbxId} open={isCreating} onClose={() => setIsCreating(false)} />
      <EditAudioTrackLibraryDialog
        pbxId={pbxId}
        open={isLibraryOpen}
        onClose={() => setIsLibraryOpen(false)}
      />
      <DeleteDialog
        record={toDelete}
        title={t('musicOnHold.list.deleteConfirmTitle')}
        getMessage={({ name }) => t('musicOnHold.list.deleteConfirmBody', { name })}
        renderWarning={({ isDefault }) =>
          isDefault && <AlertBanner>{t('musicOnHold.list.deleteDefaultWarning')}</AlertBanner>
        }
        confirmLabel={t('musicOnHold.list.deleteConfirm')}
        cancelLabel={t('musicOnHold.list.deleteCancel')}
        remove={({ id }) => deletePlaylist(id)}
        onError={failure =>
          showApiErrorToast(failure, {
            title: t('musicOnHold.list.error'),
            defaultDescription: t('musicOnHold.list.deleteFailed'),
          })
        }
        onClose={() => setToDelete(undefined)}
      />
    </section>
  )
}

function NoPlaylists({ isSearching }: { isSearching: boolean }) {
  const { t } = useTranslation()
  const Icon = isSearching ? SearchX : ListMusic
  return (
    <EmptyState
      icon={<Icon size={32} aria-hidden />}
      title={t(`musicOnHold.list.${isSearching ? 'noResults' : 'empty'}`)}
      description={t(`musicOnHold.list.${isSearching ? 'noResultsDescription' : 'emptyDescription'}`)}
    />
  )
}
