import { useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { Voicemail } from 'lucide-react'
import { useCallback, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { openInNewTab } from '@/core/page/new-tab'
import { deployment } from '@/core/platform/deployment'
import type { VoicemailRecord } from '@/core/service/voicemails'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { usePolledInfiniteListProps } from '@/ui/list/infinite-list-props'
import { ListWithToolbarLayout } from '@/ui/list/list-with-toolbar-layout'
import { ScrollingList } from '@/ui/list/scrolling-list'
import { EmptySearchResults } from '@/ui/placeholder/empty-search-results'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { SearchInput } from '@/ui/search/search-input'
import { useDebouncedSearch } from '@/ui/search/use-debounced-search'
import { voicemailBoxesQuery } from '../voicemail-boxes'
import { infiniteVoicemailListQuery } from '../voicemail-queries'
import { useLinkedVoicemailScrollIndex } from './use-linked-voicemail-scroll-index'
import { UnreadVoicemailFilter, VoicemailBoxFilter } from './voicemail-filters'
import { VoicemailRow } from './voicemail-row'

const SEARCH_DELAY_MS = 350

interface VoicemailListProps {
  pbxId: number
  selectedId: number | undefined
}

export function VoicemailList({ pbxId, selectedId }: VoicemailListProps) {
  const { t } = useTranslation()
  const { search, field } = useDebouncedSearch({ delayMs: SEARCH_DELAY_MS, cacheKey: ['voicemails', pbxId] })
  const [boxId, setBoxId] = useState<number>()
  const [isUnread, setIsUnread] = useState(false)
  const { data: boxes } = useQuery(voicemailBoxesQuery(pbxId))
  const query = infiniteVoicemailListQuery(pbxId, { search: search || undefined, boxId, isUnread })
  const list = useInfiniteQuery(query)
  const infiniteListProps = usePolledInfiniteListProps(list, query.queryKey)
  const linkedRow = useLinkedVoicemailScrollIndex(list.data, selectedId)
  const renderRow = useCallback(
    (_index: number, voicemail: VoicemailRecord, isSelected: boolean) => (
      <VoicemailRow
        voicemail={voicemail}
        box={boxes?.get(voicemail.extension_id)}
        isSelected={isSelected}
        search={search}
      />
    ),
    [boxes, search],
  )
  return (
    <ListWithToolbarLayout
      toolbar={
        <>
          <SearchInput
            {...field}
            inputLabel={t('voicemail.searchLabel')}
            placeholder={t('voicemail.searchPlaceholder')}
          />
          {boxes && boxes.size > 1 && (
            <VoicemailBoxFilter boxes={boxes} selectedId={boxId} onSelect={setBoxId} />
          )}
          <UnreadVoicemailFilter isUnread={isUnread} onChange={setIsUnread} />
        </>
      }
    >
      <QueryContent query={list}>
        {voicemails => {
          if (voicemails.length === 0 && search) return <EmptySearchResults search={field.value} />
          if (voicemails.length === 0) return <NoVoicemails />
          return (
            <ScrollingList
              itemData={voicemails}
              getItemKey={voicemail => voicemail.id}
              selectedItemIndex={voicemails.findIndex(voicemail => voicemail.id === selectedId)}
              scrollToIndex={linkedRow}
              onBuildItemContent={renderRow}
              {...infiniteListProps}
            />
          )
        }}
      </QueryContent>
    </ListWithToolbarLayout>
  )
}

function NoVoicemails() {
  const { t } = useTranslation()
  return (
    <EmptyState
      icon={<Voicemail aria-hidden />}
      title={t('voicemail.emptyState.title')}
      description={
        <>
          {t('voicemail.emptyState.subtitle1')}
          <br />
          {t('voicemail.emptyState.subtitle2')}
        </>
      }
      action={
        <VantriButton
          variant={ButtonVariant.Default_200}
          size="sm"
          onClick={() => openInNewTab(deployment.links.support)}
        >
          {t('voicemail.emptyState.buttonText')}
        </VantriButton>
      }
    />
  )
}
