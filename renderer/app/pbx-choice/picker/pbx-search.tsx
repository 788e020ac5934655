import { Search } from 'lucide-react'
import { type ReactNode, useEffect, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAnnouncer } from '@/core/page/announcer'
import { useDebouncedCallback } from '@/core/page/debounce'
import { Spinner } from '@/ui/placeholder/spinner'
import { getRecentPbxs } from '../recent-pbxs'
import { type PbxPage, useUserPbxListInfinite } from '../user-pbx-list'
import { PbxOption } from './pbx-option'
import styles from './picker.module.css'
import type { PbxPickerProps } from './picker-props'
import { useActiveOption } from './use-active-option'
import { VirtualPbxRows } from './virtual-pbx-rows'

const SEARCH_DELAY_MS = 300
const MOST_RECENT = 5

interface PbxSearchProps extends PbxPickerProps {
  firstPage: PbxPage
}

/** Search, the latest PBXs, and all of them, loaded and drawn as far as the user looks. */
export function PbxSearch({ firstPage, currentPbxId, onSelect, listLabelledBy }: PbxSearchProps) {
  const { t } = useTranslation()
  const pickerId = useId()
  const [text, setText] = useState('')
  const [search, setSearch] = useState('')
  const searchSoon = useDebouncedCallback((next: string) => setSearch(next.trim()), SEARCH_DELAY_MS)
  const [latest] = useState(getRecentPbxs)
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null)
  const input = useRef<HTMLInputElement>(null)
  useEffect(() => input.current?.focus({ preventScroll: true }), [])

  const list = useUserPbxListInfinite(search, firstPage)
  const recents = search ? [] : latest.slice(0, MOST_RECENT).filter(pbx => pbx.id !== currentPbxId)
  const recentOptions = recents.map(pbx => ({ id: `${pickerId}-recent-${pbx.id}`, pbx }))
  const mainOptions = (list.data?.pages ?? [])
    .flatMap(page => page.results)
    .map(pbx => ({ id: `${pickerId}-main-${pbx.id}`, pbx }))
  const { activeId, activeIndex, highlightedId, onKeyDown, clearActive } = useActiveOption({
    options: [...recentOptions, ...mainOptions],
    onSelect,
    hasMore: list.hasNextPage,
    hasText: text !== '',
  })

  const count = list.data?.pages[0]?.count
  const countText = search
    ? t('pbxPicker.countFiltered', { count, defaultValue: '{{count}} PBXs found' })
    : t('pbxPicker.count', { count, defaultValue: '{{count}} PBXs' })
  const emptyText =
    count === undefined
      ? t('pbxPicker.searchError', "Couldn't search PBXs. Try again.")
      : t('pbxPicker.noResults', 'No PBXs found')
  useOutcomeAnnouncement(search, list.isPending ? undefined : count ? countText : emptyText)

  const isCurrent = (id: number) => id === currentPbxId
  return (
    <div className={styles.picker}>
      <div className={styles.search}>
        <Search size={16} aria-hidden />
        <input
          ref={input}
          type="text"
          role="combobox"
          aria-label={t('pbxPicker.searchLabel', 'Search PBXs')}
          aria-autocomplete="list"
          aria-expanded
          aria-controls={`${pickerId}-list`}
          aria-activedescendant={activeId}
          autoComplete="off"
          placeholder={t('pbxPicker.searchPlaceholder', 'Search PBXs...')}
          value={text}
          onChange={event => {
            setText(event.target.value)
            searchSoon(event.target.value)
            clearActive()
          }}
          onKeyDown={onKeyDown}
        />
      </div>
      {(list.isPending || count !== undefined) && (
        <p className={styles.count}>{!list.isPending && countText}</p>
      )}
      <div
        ref={setScroller}
        id={`${pickerId}-list`}
        className={styles.list}
        role="listbox"
        tabIndex={-1}
        aria-labelledby={listLabelledBy}
        aria-label={listLabelledBy ? undefined : t('pbxPicker.allPbxs', 'All PBXs')}
      >
        {recentOptions.length > 0 && (
          <Section label={t('pbxPicker.recent', 'Recent')}>
            {recentOptions.map(({ id, pbx }) => (
              <PbxOption
                key={id}
                id={id}
                pbx={pbx}
                isCurrent={isCurrent(pbx.id)}
                isHighlighted={id === highlightedId}
                isSelfRevealing
                onSelect={onSelect}
              />
            ))}
          </Section>
        )}
        <Section
          label={search ? t('pbxPicker.searchResults', 'Search Results') : t('pbxPicker.allPbxs', 'All PBXs')}
        >
          {list.isPending && <ListSpinner />}
          {!list.isPending && mainOptions.length === 0 && <p className={styles.message}>{emptyText}</p>}
          {mainOptions.length > 0 && (
            <VirtualPbxRows
              scroller={scroller}
              options={mainOptions}
              total={count ?? mainOptions.length}
              highlightedIndex={highlightedId ? activeIndex - recentOptions.length : -1}
              isCurrent={isCurrent}
              onSelect={onSelect}
              onEndNear={() => {
                if (list.hasNextPage && !list.isFetchingNextPage) list.fetchNextPage()
              }}
            />
          )}
        </Section>
        {list.isFetchingNextPage && <ListSpinner />}
      </div>
    </div>
  )
}

/** Says what a search has found, once for each; a picker that opens says nothing. */
function useOutcomeAnnouncement(search: string, outcome: string | undefined) {
  const announce = useAnnouncer({ clearWhenChanged: search })
  const lastSearch = useRef(search)
  useEffect(() => {
    if (outcome === undefined || search === lastSearch.current) return
    lastSearch.current = search
    announce(outcome)
  }, [announce, search, outcome])
}

function Section({ label, children }: { label: string; children: ReactNode }) {
  const labelId = useId()
  return (
    // biome-ignore lint/a11y/useSemanticElements: a group of options, not of fields
    <div className={styles.section} role="group" aria-labelledby={labelId}>
      <p id={labelId} className={styles.label} aria-hidden>
        {label}
      </p>
      {children}
    </div>
  )
}

function ListSpinner() {
  return (
    <div className={styles.message}>
      <Spinner size="sm" />
    </div>
  )
}
