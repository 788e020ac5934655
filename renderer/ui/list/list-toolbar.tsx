import { memo, type ReactNode, useId } from 'react'
import { type TranslationFunction, translateText } from '@/core/texts/translate-text'
import { classNames } from '@/ui/theme/class-names'
import styles from './pagination.module.css'
import { PaginationControls } from './pagination-controls'
import { formatRecordRange, getRecordRange } from './record-range'
import { countListPages, type ListPageSize } from './use-pagination'

const PAGE_SIZE_OPTIONS = [25, 50, 100, 250, 500]
const ALL_OPTION_MAX_TOTAL = 500

interface ListToolbarProps {
  pageSize: ListPageSize
  onPageSizeChange: (size: ListPageSize) => void
  currentPage: number
  totalCount: number
  onPageChange: (page: number) => void
  isLoading?: boolean
  showToolbar: boolean
  showRecordRange?: boolean
  /** Shown after the page size. */
  summary?: ReactNode
  pageSizeOptions?: readonly number[]
  showAllOption?: boolean
  /** The page size "All" is offered for lists with up to this many records. */
  maxAllThreshold?: number
  t?: TranslationFunction
  i18nPrefix?: string
  size?: 'default' | 'sm'
}

/** The bar below a table, with the page size, the range of the shown records and buttons for other pages. */
export const ListToolbar = memo(function ListToolbar({
  pageSize,
  onPageSizeChange,
  currentPage,
  totalCount,
  onPageChange,
  isLoading,
  showToolbar,
  showRecordRange = false,
  summary,
  pageSizeOptions = PAGE_SIZE_OPTIONS,
  showAllOption = true,
  maxAllThreshold = ALL_OPTION_MAX_TOTAL,
  t,
  i18nPrefix = 'pagination',
  size = 'default',
}: ListToolbarProps) {
  const labelId = useId()
  if (!showToolbar) return null
  const showsAll = pageSize === 'All'
  const range = showRecordRange ? getRecordRange(currentPage, pageSize, totalCount) : undefined
  return (
    <div className={classNames(styles.toolbar, size === 'sm' && styles.small)}>
      <span id={labelId}>{translateText(t, `${i18nPrefix}.resultsPerPage`, 'Results per page:')}</span>
      <select
        aria-labelledby={labelId}
        className={styles.pageSize}
        value={pageSize}
        onChange={event =>
          onPageSizeChange(event.target.value === 'All' ? 'All' : Number.parseInt(event.target.value, 10))
        }
      >
        {pageSizeOptions.map(option => (
          <option key={option} value={option}>
            {option}
          </option>
        ))}
        {/* "All" remains an option while it is selected, even if the list has grown beyond the limit. */}
        {(showsAll || (showAllOption && totalCount <= maxAllThreshold)) && (
          <option value="All">{translateText(t, `${i18nPrefix}.all`, 'All')}</option>
        )}
      </select>
      {summary}
      {range && (
        <span aria-live="polite" className={showsAll ? styles.wholeRange : styles.range}>
          {formatRecordRange(range, t, i18nPrefix)}
        </span>
      )}
      {!showsAll && (
        <PaginationControls
          totalPages={countListPages(totalCount, pageSize)}
          {...{ currentPage, onPageChange, isLoading, t, i18nPrefix, size }}
        />
      )}
    </div>
  )
})
