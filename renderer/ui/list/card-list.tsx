import { SearchX } from 'lucide-react'
import { type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import type { RecordListState } from '@/core/cache/record-list'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { SearchInput } from '@/ui/search/search-input'
import styles from './card-list.module.css'
import { ListToolbar } from './list-toolbar'
import { findFocusAfterRowRemoval } from './neighbor-focus'

interface CardListProps<Entry> {
  title: string
  subtitle: string
  list: RecordListState<Entry>
  search: { label: string; placeholder: string }
  /** Buttons for the whole list, such as one that creates a record. */
  actions: ReactNode
  renderCard: (entry: Entry) => ReactNode
  emptyState: ReactNode
  noResults: { title: string; description: string }
  errorTitle: string
  listRef: RefObject<HTMLElement | null>
}

/** A list that shows each record as a card, with a search field and pagination. */
export function CardList<Entry extends { id: number | string }>({
  title,
  subtitle,
  list,
  search,
  actions,
  renderCard,
  emptyState,
  noResults,
  errorTitle,
  listRef,
}: CardListProps<Entry>) {
  const { t } = useTranslation()
  const scroller = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page and search begins with its first card
  useLayoutEffect(() => {
    if (scroller.current) scroller.current.scrollTop = 0
  }, [list.listKey])
  return (
    <section ref={listRef} aria-label={title} className={styles.page}>
      <header className={styles.header}>
        <div className={styles.title}>
          <h2>{title}</h2>
          <p>{subtitle}</p>
        </div>
        <SearchInput
          className={styles.search}
          inputLabel={search.label}
          placeholder={search.placeholder}
          value={list.search}
          onChange={({ label }) => list.setSearch(label)}
        />
        {actions}
      </header>
      <div ref={scroller} className={styles.rows}>
        <QueryContent query={list.query} errorTitle={errorTitle}>
          {() =>
            list.total > 0 ? (
              <ul className={styles.grid} data-scrolling-list>
                {(list.rows ?? []).map((entry, index) => (
                  <li key={entry.id} className={styles.card} data-index={index}>
                    {renderCard(entry)}
                  </li>
                ))}
              </ul>
            ) : list.search.trim() ? (
              <EmptyState icon={<SearchX size={32} aria-hidden />} {...noResults} />
            ) : (
              emptyState
            )
          }
        </QueryContent>
      </div>
      <ListToolbar
        size="sm"
        showToolbar={list.total > 0}
        showRecordRange
        pageSize={list.pageSize === Number.POSITIVE_INFINITY ? 'All' : list.pageSize}
        onPageSizeChange={size => list.setPageSize(size === 'All' ? Number.POSITIVE_INFINITY : size)}
        currentPage={list.page}
        totalCount={list.total}
        onPageChange={list.setPage}
        t={t}
        i18nPrefix="users.list.pagination"
      />
    </section>
  )
}

/** Decides where the focus moves when the dialog that deletes a card closes. */
export function useFocusAfterCardDeletion() {
  const listRef = useRef<HTMLElement>(null)
  const buttonRef = useRef<HTMLElement>(null)
  const focusTarget = useRef<HTMLElement>(null)
  return {
    listRef,
    /** The button of the card that opened the dialog. */
    buttonRef,
    handleOpen: (button: HTMLElement) => {
      buttonRef.current = button
      focusTarget.current = null
    },
    /** Must be called before the card is removed from the list. */
    handleDeleted: () => {
      focusTarget.current =
        findFocusAfterRowRemoval(buttonRef.current) ?? listRef.current?.querySelector('input') ?? null
    },
    /**
     * Returns a control of the neighboring card, or the search field if there is no other card. Returns null if no card
     * was deleted, so the focus returns to the button.
     */
    getFinalFocus: () => focusTarget.current,
  }
}
