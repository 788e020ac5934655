import { hashKey, useQuery } from '@tanstack/react-query'
import type { TFunction } from 'i18next'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useClientSideRecordList } from '@/core/cache/record-list'
import { useSearchParamsState } from '@/core/page/search-params'
import { useCurrentDate } from '@/core/page/today'
import { formatCount } from '@/core/texts/counts'
import { getRecordRange } from '@/ui/list/record-range'
import { type RecordColumn, RecordTable } from '@/ui/list/record-table'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { Dropdown } from '@/ui/select/dropdown'
import { formatDateTimeInTimeZone } from '../clock/moments'
import type { CurrentHotel } from '../records/hotel'
import { hotelPbxLinesQuery } from '../records/rooms'
import { wakeupCallsIncludingCanceledQuery } from '../records/wakeups'
import { WakeupStatusBadge } from '../tile-popovers/wakeup-status-badge'
import {
  filterWakeupHistoryByPeriod,
  getValidOrdering,
  sortWakeupHistoryEntries,
  toWakeupHistoryEntries,
  WAKEUP_HISTORY_PERIODS,
  type WakeupHistoryEntry,
  type WakeupHistoryPeriod,
} from './history-entries'
import styles from './wakeup-history.module.css'

const PAGE_SIZES = [25, 50, 100, 250]
const LINES_STALE_TIME_MS = 300_000
const ORDERING_PARAMETER = 'sb'

/** Shows the wake-up calls of a period, with search and sorting. The sort order is stored in the address. */
export function WakeupHistory({ hotel }: { hotel: CurrentHotel }) {
  const { t, i18n } = useTranslation()
  const { timeZone } = hotel
  const calls = useQuery(wakeupCallsIncludingCanceledQuery(hotel))
  const { data: lines } = useQuery({
    ...hotelPbxLinesQuery(hotel),
    staleTime: LINES_STALE_TIME_MS,
    refetchOnWindowFocus: false,
  })
  const [params, changeParams] = useSearchParamsState()
  const ordering = getValidOrdering(params.get(ORDERING_PARAMETER))
  const [period, setPeriod] = useState<WakeupHistoryPeriod>('today')
  const today = useCurrentDate(timeZone)

  const rows = useMemo(
    () => calls.data && toWakeupHistoryEntries(calls.data, lines, timeZone),
    [calls.data, lines, timeZone],
  )
  const sorted = useMemo(
    () => rows && sortWakeupHistoryEntries(rows, ordering, i18n.language),
    [rows, ordering, i18n.language],
  )
  const records = useMemo(
    () => sorted && filterWakeupHistoryByPeriod(sorted, period, today, timeZone),
    [sorted, period, today, timeZone],
  )
  const list = useClientSideRecordList({ query: calls, records, readText: getSearchText })
  const columns = useMemo(() => createColumns(t, i18n.language, timeZone), [t, i18n.language, timeZone])
  const sortBy = (next: string) => {
    list.setPage(1)
    const setOrdering = (address: URLSearchParams) => {
      const changed = new URLSearchParams(address)
      changed.set(ORDERING_PARAMETER, next)
      return changed
    }
    changeParams(setOrdering, { replace: true })
  }
  return (
    <div className={styles.page}>
      <RecordTable
        title={t('hotels.nav.wakeupHistory')}
        list={{
          ...list,
          ordering,
          setOrdering: sortBy,
          listKey: hashKey([list.listKey, ordering, period]),
        }}
        columns={columns}
        search={{ label: t('hotels.common.search'), placeholder: t('hotels.common.search') }}
        actions={
          <div className={styles.period}>
            <Dropdown
              aria-label={t('hotels.common.show')}
              items={WAKEUP_HISTORY_PERIODS.map(([name]) => ({
                value: name,
                content: t(`hotels.datePresets.${name}`),
              }))}
              selectedValue={period}
              onSelect={next => {
                setPeriod(next)
                list.setPage(1)
              }}
            />
          </div>
        }
        notice={rows && <Summary {...list} loaded={rows.length} />}
        errorTitle={t('hotels.errors.loadWakeupHistory')}
        emptyState={<EmptyState title={t('hotels.history.noHistory')} />}
        noResults={<EmptyState title={t('hotels.history.noMatchingRecords')} />}
        paginationTexts="hotels.pagination"
        pageSizes={PAGE_SIZES}
        showAllOption
        showRecordRange={false}
      />
    </div>
  )
}

function getSearchText({ room, name, status }: WakeupHistoryEntry): string {
  return [room, name, status].join('\n')
}

interface SummaryProps {
  page: number
  pageSize: number
  total: number
  /** The number of rows before filtering. */
  loaded: number
}

function Summary({ page, pageSize, total, loaded }: SummaryProps) {
  const { t } = useTranslation()
  const hasOnePage = pageSize === Number.POSITIVE_INFINITY
  const { start, end } = getRecordRange(page, hasOnePage ? 'All' : pageSize, total) ?? { start: 0, end: 0 }
  return (
    <p role="status">
      {t('hotels.history.showing', {
        count: total,
        replace: { start: formatCount(start), end: formatCount(end), count: formatCount(total) },
      })}
      {total < loaded && ` ${t('hotels.history.filteredFromTotal', { total: formatCount(loaded) })}`}
    </p>
  )
}

function createColumns(
  t: TFunction,
  language: string,
  hotelTimeZone: string,
): RecordColumn<WakeupHistoryEntry>[] {
  const placeholder = t('hotels.common.placeholder')
  const origins = ['', t('hotels.history.originPhone'), t('hotels.history.originPortal')]
  return [
    {
      key: 'room',
      label: t('hotels.history.room'),
      width: '5rem',
      sortField: 'room_number',
      render: ({ room }) => room || placeholder,
    },
    {
      key: 'name',
      label: t('hotels.history.roomName'),
      width: 'minmax(8rem, 1fr)',
      sortField: 'room_name',
      render: ({ name }) => name || placeholder,
    },
    {
      key: 'attempts',
      label: t('hotels.history.attempts'),
      width: '6rem',
      sortField: 'attempt_count',
      render: ({ attempts }) => attempts,
    },
    {
      key: 'at',
      label: t('hotels.history.wakeupDateTime'),
      width: 'minmax(11rem, 1.2fr)',
      sortField: 'wuc_timestamp',
      render: ({ at, timeZone }) => (at ? formatDateTimeInTimeZone(at, language, timeZone) : placeholder),
    },
    {
      key: 'createdAt',
      label: t('hotels.history.activationDateTime'),
      width: 'minmax(11rem, 1.2fr)',
      sortField: 'activation_timestamp',
      render: ({ createdAt }) =>
        createdAt ? formatDateTimeInTimeZone(createdAt, language, hotelTimeZone) : placeholder,
    },
    {
      key: 'status',
      label: t('hotels.history.wakeupStatus'),
      width: '8rem',
      sortField: 'display_status',
      render: ({ status }) => <WakeupStatusBadge status={status} />,
    },
    {
      key: 'origin',
      label: t('hotels.history.originator'),
      width: '6.5rem',
      sortField: 'origination',
      render: ({ origination }) => origins[origination] || t('hotels.common.unknown'),
    },
  ]
}
