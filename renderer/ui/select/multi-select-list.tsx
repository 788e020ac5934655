/*
 * Shows a filterable list of options whose selection belongs to the caller. A click or Enter only
 * reports an id through `onToggle`, and a row changes its look once new `selectedIds` arrive. Data
 * runs from `options` to a prepared pair of rows per option, then through the filter, then to one
 * row of each pair, and mouse and keyboard both use that last list. The component itself keeps
 * just the filter text and the open state, and a given `isOpen` overrides the latter.
 */
import { ChevronDown, ChevronUp } from 'lucide-react'
import { type ReactNode, useId, useMemo, useState } from 'react'
import { useActiveMenuRow } from '@/ui/menu/active-menu-row'
import { ListSearchField } from '@/ui/menu/list-search-field'
import { type MenuRowDefinition, someTextMatchesSearch } from '@/ui/menu/menu-row'
import { MenuRowList } from '@/ui/menu/menu-row-list'
import { Spinner } from '../placeholder/spinner'
import { classNames } from '../theme/class-names'
import styles from './multi-select-list.module.css'
import fieldStyles from './select-field.module.css'

interface MultiSelectOption {
  id: string
  label: string
  secondaryLabel?: string
  /** Further texts that the filter matches. */
  searchText?: string[]
}

interface MultiSelectListProps {
  options: readonly MultiSelectOption[]
  selectedIds: readonly string[]
  onToggle: (id: string) => void
  disabled?: boolean
  isLoading?: boolean
  /** Replaces the summary while nothing is selected. */
  placeholder?: string
  /**
   * `count` is the number of distinct selected ids and `total` the number of all options, whatever
   * the filter hides.
   */
  renderSummary?: (count: number, total: number) => ReactNode
  searchPlaceholder?: string
  emptyLabel?: string
  noResultsLabel?: string
  /** `null` hides the footer. */
  renderFooter?: ((count: number, total: number) => ReactNode) | null
  maxListHeight?: string | number
  /**
   * With `false` there is no button, and the list shows even if `isOpen` is `false`.
   */
  collapsible?: boolean
  isOpen?: boolean
  onOpenChange?: (isOpen: boolean) => void
  /**
   * Read on the first render only, and without effect while `isOpen` is given.
   */
  defaultOpen?: boolean
}

/** A list for selecting several options, with a filter above it and the number of selected options below. */
export function MultiSelectList({
  options,
  selectedIds,
  onToggle,
  disabled = false,
  isLoading = false,
  placeholder,
  renderSummary = summarize,
  searchPlaceholder = 'Filter...',
  emptyLabel = 'No options available.',
  noResultsLabel = 'No options match your filter.',
  renderFooter = (count, total) => `${count} of ${total} selected`,
  maxListHeight = 280,
  collapsible = true,
  isOpen: controlledIsOpen,
  onOpenChange,
  defaultOpen = true,
}: MultiSelectListProps) {
  const listId = useId()
  const [internalIsOpen, setInternalIsOpen] = useState(defaultOpen)
  const [filter, setFilter] = useState('')
  // The filter was typed for the previous options, so it is cleared when the options change.
  const ids = options.map(option => option.id).join('\n')
  const [filteredIds, setFilteredIds] = useState(ids)
  // Setting state while rendering makes React render again at once, so the old filter never
  // appears with the new options. Storing the new ids ends the loop. A new array with the same ids
  // in the same order keeps the filter, while a new order clears it.
  if (ids !== filteredIds) {
    setFilteredIds(ids)
    setFilter('')
  }

  // A set counts duplicates once: `['Bob', 'Bob']` gives 1. Ids without a matching option still
  // count.
  const selected = new Set(selectedIds)
  // Both states of each row are memoized, so that selecting one doesn't render the others again.
  const rowStates = useMemo(
    () => options.map(option => createRowStates(option, disabled)),
    [options, disabled],
  )
  // The selection is no dependency here, so toggling a row doesn't run the filter again.
  const found = useMemo(
    () =>
      rowStates.filter(({ option: { label, secondaryLabel, searchText = [] } }) =>
        someTextMatchesSearch(filter, label, secondaryLabel, ...searchText),
      ),
    [rowStates, filter],
  )
  // Picks one of two existing objects, so a row whose state stays the same keeps its identity.
  // This holds only while the caller passes the same `options` array.
  const rows = found.map(({ selectedRow, unselectedRow }) =>
    selected.has(unselectedRow.key) ? selectedRow : unselectedRow,
  )
  // The index counts the filtered rows, not `options`. With the filter "an" over Anna, Bob and
  // Dan, index 1 is Dan. An index outside the rows does nothing.
  const toggle = (index: number) => {
    const row = rows[index]
    if (row) onToggle(row.key)
  }
  const active = useActiveMenuRow({
    rows,
    onSelect: toggle,
    input: filter,
    fallbackIndex: filter.trim() ? 0 : -1,
  })

  // The early returns must stay below the hooks, because React needs the same hooks on every
  // render.
  if (isLoading) {
    return (
      <p role="status" className={styles.loading}>
        <Spinner size="sm" />
        Loading...
      </p>
    )
  }
  if (options.length === 0) return <p className={styles.message}>{emptyLabel}</p>

  // `??` rather than `||`, so that a controlled `false` keeps the list closed.
  const isOpen = controlledIsOpen ?? internalIsOpen
  const summary =
    selected.size === 0 && placeholder ? placeholder : renderSummary(selected.size, options.length)
  const Chevron = isOpen ? ChevronUp : ChevronDown
  return (
    <div className={styles.select}>
      {collapsible && (
        <button
          type="button"
          className={fieldStyles.field}
          aria-expanded={isOpen}
          onClick={() => {
            // Reported in both modes. When `isOpen` is controlled, the list changes only if the
            // caller passes the new value.
            onOpenChange?.(!isOpen)
            setInternalIsOpen(!isOpen)
          }}
        >
          <span
            className={classNames(fieldStyles.text, selected.size ? styles.summary : fieldStyles.placeholder)}
          >
            {summary}
          </span>
          <Chevron size={16} className={fieldStyles.chevron} aria-hidden />
        </button>
      )}
      {(isOpen || !collapsible) && (
        <div className={styles.panel} data-inline>
          <ListSearchField
            placeholder={searchPlaceholder}
            text={filter}
            onChange={setFilter}
            {...{ listId, active }}
          />
          <MenuRowList
            id={listId}
            role="listbox"
            aria-label={placeholder ?? searchPlaceholder}
            isMultiple
            maxHeight={maxListHeight}
            onRowSelect={toggle}
            onMouseLeave={active.clear}
            {...{ rows, active }}
          />
          <p role="status" className={styles.message}>
            {rows.length === 0 && noResultsLabel}
          </p>
          {renderFooter && <p className={styles.footer}>{renderFooter(selected.size, options.length)}</p>}
        </div>
      )}
    </div>
  )
}

/**
 * The zero case is reached only without a placeholder, which otherwise takes its place.
 */
function summarize(count: number): string {
  if (count === 0) return 'Select items...'
  return count === 1 ? '1 item selected' : `${count} items selected`
}

function createRowStates(option: MultiSelectOption, isDisabled: boolean) {
  const { id, label, secondaryLabel } = option
  const unselectedRow: MenuRowDefinition = {
    key: id,
    content: (
      <>
        {label}
        {secondaryLabel && <span className={styles.secondary}> ({secondaryLabel})</span>}
      </>
    ),
    isSelected: false,
    isDisabled,
  }
  return { option, unselectedRow, selectedRow: { ...unselectedRow, isSelected: true } }
}
