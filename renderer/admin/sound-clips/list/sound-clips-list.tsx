/*
 * Shows the sound clips of a PBX in a table whose search, sorting and pages are handled by the
 * service. `useServerSideRecordList` turns the table's state into queries, and the columns define
 * what each row shows. Rows, name links and the menu all lead to the edit page, while deleting
 * goes through `toDelete` and one dialog shared by all rows. The option to show all rows is
 * offered for at most 500 clips.
 */
import { AudioLines, SearchX } from 'lucide-react'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { generatePath, Link, useNavigate } from 'react-router'
import { useServerSideRecordList } from '@/core/cache/record-list'
import { AppRoute } from '@/core/page/app-route'
import type { SoundClip } from '@/core/service/sound-clips'
import { formatDate } from '@/core/texts/moments'
import { StatusBadge } from '@/ui/badge/status-badge'
import { VantriButton } from '@/ui/button/vantri-button'
import type { RecordToDelete } from '@/ui/dialog/delete-dialog'
import { type RecordColumn, RecordTable } from '@/ui/list/record-table'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { AlertBanner } from '@/ui/text/alert-banner'
import { SoundPreviewButton } from '../../audio/sound-preview'
import { DeleteSoundClipDialog } from '../delete-clip-dialog'
import { formatFeatureCode } from '../feature-codes'
import { paginatedSoundClipsQuery, soundClipUrlQuery } from '../sound-clip-queries'
import { SoundClipMenu } from './clip-menu'

/** The longest list that can be shown on a single page. */
const MAX_ROWS_ON_ONE_PAGE = 500

/**
 * `SoundClipPage` reads the same `soundClipId` parameter back and converts it to a number.
 */
const getPath = ({ id }: SoundClip) => generatePath(AppRoute.SOUND_CLIP_EDIT, { soundClipId: String(id) })

export function SoundClipsList({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  // Sorted by name at first. The `sortField` of a column names the field to sort by, so it must be
  // one that the service can sort by, and columns without it have none.
  const list = useServerSideRecordList({
    createQuery: query => paginatedSoundClipsQuery(pbxId, query),
    ordering: 'name',
  })
  // The clip that the dialog asks about, or `undefined` while nothing is to be deleted.
  const [toDelete, setToDelete] = useState<RecordToDelete>()
  // Memoized, so that opening the dialog doesn't create new columns. A value from the component
  // that a cell starts to use must join the dependencies, or the cells keep an old one.
  const columns = useMemo(
    (): RecordColumn<SoundClip>[] => [
      {
        key: 'name',
        label: t('soundClips.list.columnName'),
        width: 'minmax(8rem, 1fr)',
        sortField: 'name',
        // A real link, although a click on the row opens the same page, so that the clip can also
        // be reached by keyboard.
        render: clip => <Link to={getPath(clip)}>{clip.name}</Link>,
      },
      {
        key: 'featureCode',
        label: t('soundClips.list.columnFeatureCode'),
        width: '7rem',
        sortField: 'feature_code',
        // A missing code is treated like 0 and gets the grey label for none. Other codes have no
        // entry in `config` and use the fallback: 103 appears as `*103` in blue.
        render: ({ feature_code: code }) => (
          <StatusBadge
            status={code || 0}
            config={{ 0: { label: t('soundClips.list.featureCodeNone'), colorPalette: 'gray' } }}
            fallback={{ label: formatFeatureCode(code), colorPalette: 'blue' }}
          />
        ),
      },
      {
        key: 'preview',
        label: t('soundClips.list.columnPreview'),
        width: 'minmax(16rem, 19rem)',
        // The cell stays empty for a clip without audio. Otherwise, the button receives a query
        // for the URL, with the clip's name to identify the sound.
        render: ({ id, name, file_url, location }) =>
          (file_url || location) && (
            <SoundPreviewButton
              query={soundClipUrlQuery(pbxId, id)}
              soundName={name}
              errorMessage={t('soundClips.list.audioLoadError')}
            />
          ),
      },
      {
        key: 'updated',
        label: t('soundClips.list.columnUpdated'),
        width: '7rem',
        sortField: 'updated_at',
        render: ({ updated_at }) => formatDate(updated_at),
      },
      {
        key: 'actions',
        label: <span className="visually-hidden">{t('soundClips.list.columnActions')}</span>,
        width: '3rem',
        // The menu's button is stored along with the clip, because the focus returns to it after
        // the dialog.
        render: clip => (
          <SoundClipMenu
            name={clip.name}
            onEdit={() => navigate(getPath(clip))}
            onDelete={button => setToDelete({ id: clip.id, name: clip.name, button })}
          />
        ),
      },
    ],
    [t, pbxId, navigate],
  )
  return (
    <>
      <RecordTable
        title={t('soundClips.list.title')}
        list={list}
        columns={columns}
        showAllOption={list.total <= MAX_ROWS_ON_ONE_PAGE}
        onRowClick={clip => navigate(getPath(clip))}
        search={{
          label: t('soundClips.list.searchPlaceholder'),
          placeholder: t('soundClips.list.searchPlaceholder'),
        }}
        actions={
          <VantriButton onClick={() => navigate(AppRoute.SOUND_CLIP_NEW)}>
            {t('soundClips.list.createButton')}
          </VantriButton>
        }
        notice={<AlertBanner type="primary">{t('soundClips.list.recordingInfo')}</AlertBanner>}
        noResults={
          <EmptyState
            icon={<SearchX size={32} aria-hidden />}
            title={t('soundClips.list.noResults')}
            description={t('soundClips.list.noResultsDescription')}
          />
        }
        emptyState={
          <EmptyState
            icon={<AudioLines size={32} aria-hidden />}
            title={t('soundClips.list.empty')}
            description={t('soundClips.list.emptyDescription')}
          />
        }
      />
      <DeleteSoundClipDialog clip={toDelete} onClose={() => setToDelete(undefined)} />
    </>
  )
}
