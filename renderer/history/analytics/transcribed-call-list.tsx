import { useInfiniteQuery } from '@tanstack/react-query'
import { Phone } from 'lucide-react'
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import { usePbxLineExtensions } from '@/core/records/extensions'
import type { CallRecord } from '@/core/service/calls'
import { ScrollingList } from '@/ui/list/scrolling-list'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { TranscribedCallRow } from './transcribed-call-row'
import { infiniteTranscribedCallsQuery } from './transcribed-calls'

interface TranscribedCallListProps {
  pbxId: number
  selectedId: number | undefined
}

export function TranscribedCallList({ pbxId, selectedId }: TranscribedCallListProps) {
  const { t } = useTranslation()
  const list = useInfiniteQuery(infiniteTranscribedCallsQuery(pbxId))
  const lines = usePbxLineExtensions({ pbxId }).data?.results
  const renderRow = useCallback(
    (_index: number, call: CallRecord, isSelected: boolean) => (
      <TranscribedCallRow call={call} lines={lines} isSelected={isSelected} />
    ),
    [lines],
  )
  return (
    <QueryContent query={list}>
      {calls =>
        calls.length === 0 ? (
          <EmptyState icon={<Phone aria-hidden />} title={t('callsList.noCallsFound')} />
        ) : (
          <ScrollingList
            itemData={calls}
            getItemKey={call => call.id}
            selectedItemIndex={calls.findIndex(call => call.id === selectedId)}
            onBuildItemContent={renderRow}
            showLoaderFooter={false}
            scrollbarOptions={{ showOnHoverOnly: true }}
          />
        )
      }
    </QueryContent>
  )
}
