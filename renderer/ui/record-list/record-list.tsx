// A list of records as a table: a search and what can be made above it, sortable columns, pages below.
import { SearchX } from 'lucide-react'
import { type ReactNode, useCallback, useId } from 'react'
import { useTranslation } from 'react-i18next'
import type { RecordList as ListState } from '@/core/cache/record-list'
import { ScrollingTable } from '../list/scrolling-table'
import { ListToolbar } from '../pagination/list-toolbar'
import { SortableColumnHeader } from '../pagination/sortable-column-header'
import { EmptyState } from '../placeholder/empty-state'
import { Loaded } from '../placeholder/loaded'
import { SearchInput } from '../search/search-input'
import { FilterToggle } from './filter-toggle'
import styles from './record-list.module.css'
import type { RowSelection } from './row-selection'
import { PageTick, RowTick } from './row-ticks'

export interface RecordColumn<Entry> {
  /** The column `actions` stays in view where the table is wider than the screen. */
  key: string
  label: ReactNode
  /** As in `grid-template-columns`. */
  width: string
  /** By which field the service sorts the column; without one it can't. */
  sortField?: string
  draw: (entry: Entry) => ReactNode
}

interface RecordListProps<Entry extends { id: number | string }> {
  title: string
  list: ListState<Entry>
  columns: readonly RecordColumn<Entry>[]
  search: { label: string; placeholder: string }
  /** Opens what the rows are filtered by, and counts what is set there. */
  filter?: { label: string; count: number; isOpen: boolean; onToggle: () => void } | undefined
  /** Has the rows ticked, for what is done with many at once. */
  selection?:
    | { rows: RowSelection<Entry>; pageLabel: string; describeRow: (entry: Entry) => string }
    | undefined
  /** What can be done with the whole: a new record, say. */
  actions?: ReactNode
  /** What has to be known of the rows before they are read. */
  notice?: ReactNode
  /** Stands there while there is no record at all. */
  nothingYet: ReactNode
  /** Stands there while none fits the search or the filter. */
  nothingFound?: ReactNode
  /** In place of the usual words when the records can't be read. */
  errorTitle?: string
  /** The group of texts for the pages below the table. */
  paginationTexts?: string
  pageSizes?: readonly number[]
  /** They can also stand on one page. */
  offersAll?: boolean
  /** Whether the lower edge tells which of them the page shows. */
  showsRange?: boolean
  /** The same in other words. */
  summary?: ReactNode
  /** The narrowest that the table can be read in; below it, it scrolls sideways. */
  minWidth?: string
  selectedId?: number | string | undefined
  /** A press beside links and buttons. The row needs a link for whoever has no pointer. */
  onRowPressed?: (entry: Entry) => void
}

const PAGE_SIZES = [25, 50, 100]

export function RecordList<Entry extends { id: number | string }>({
  title,
  list,
  columns,
  search,
  filter,
  selection,
  actions,
  notice,
  nothingYet,
  nothingFound,
  errorTitle,
  paginationTexts = 'users.list.pagination',
  pageSizes: offeredSizes = PAGE_SIZES,
  offersAll = false,
  showsRange = true,
  summary,
  minWidth,
  selectedId,
  onRowPressed,
}: RecordListProps<Entry>) {
  const { t } = useTranslation()
  const titleId = useId()
  const { rows = [], total, ordering, pageSize } = list
  const ticked = selection?.rows
  const describeRow = selection?.describeRow
  const drawCells = useCallback(
    (_index: number, entry: Entry) => [
      ticked && describeRow && (
        <td key="tick" data-column="tick">
          <RowTick selection={ticked} entry={entry} label={describeRow(entry)} />
        </td>
      ),
      ...columns.map(({ key, draw }) => (
        <td key={key} data-column={key}>
          {draw(entry)}
        </td>
      )),
    ],
    [columns, ticked, describeRow],
  )
  const columnWidths = columns.map(({ width }) => width).join(' ')
  const isWhole = pageSize === Number.POSITIVE_INFINITY
  const pageSizes =
    isWhole || offeredSizes.includes(pageSize)
      ? offeredSizes
      : [...offeredSizes, pageSize].sort((a, b) => a - b)
  return (
    <section aria-labelledby={titleId} className={styles.list}>
      <header className={styles.header}>
        <h2 id={titleId}>{title}</h2>
        <SearchInput
          className={styles.search}
          inputLabel={search.label}
          placeholder={search.placeholder}
          value={list.search}
          onChange={({ label }) => list.setSearch(label)}
        />
        {filter && <FilterToggle {...filter} />}
        {actions}
      </header>
      {notice && <div className={styles.notice}>{notice}</div>}
      <div className={styles.rows} aria-busy={list.isLate || undefined}>
        <Loaded query={list.answer} {...(errorTitle && { errorTitle })}>
          {() =>
            total > 0 ? (
              <ScrollingTable
                label={title}
                columnWidths={selection ? `1.25rem ${columnWidths}` : columnWidths}
                {...(minWidth !== undefined && { minWidth })}
                {...(onRowPressed && { onRowPressed })}
                headers={[
                  selection && (
                    <th key="tick" scope="col" data-column="tick">
                      <PageTick
                        selection={selection.rows}
                        rows={rows}
                        isLate={list.isLate}
                        label={selection.pageLabel}
                      />
                    </th>
                  ),
                  ...columns.map(({ key, label, sortField }) =>
                    sortField ? (
                      <SortableColumnHeader
                        key={key}
                        label={label}
                        field={sortField}
                        ordering={ordering}
                        onOrderingChange={list.setOrdering}
                      />
                    ) : (
                      <th key={key} scope="col" data-column={key}>
                        {label}
                      </th>
                    ),
                  ),
                ]}
                itemData={rows}
                getItemKey={({ id }) => id}
                selectedItemIndex={rows.findIndex(({ id }) => id === selectedId)}
                onBuildItemContent={drawCells}
              />
            ) : list.search.trim() || filter?.count ? (
              (nothingFound ?? (
                <EmptyState
                  icon={<SearchX size={32} aria-hidden />}
                  title={t('users.list.emptyNoResultsTitle')}
                  description={t('users.list.emptyNoResultsDescription')}
                />
              ))
            ) : (
              nothingYet
            )
          }
        </Loaded>
      </div>
      <ListToolbar
        size="sm"
        showToolbar={total > 0}
        showRecordRange={showsRange}
        summary={summary}
        showAllOption={offersAll}
        maxAllThreshold={Number.POSITIVE_INFINITY}
        pageSizeOptions={pageSizes}
        pageSize={isWhole ? 'All' : pageSize}
        onPageSizeChange={size => list.setPageSize(size === 'All' ? Number.POSITIVE_INFINITY : size)}
        currentPage={list.page}
        totalCount={total}
        onPageChange={list.setPage}
        isLoading={list.isLate}
        t={t}
        i18nPrefix={paginationTexts}
      />
    </section>
  )
}
