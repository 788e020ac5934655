/*
 * Shows two panes, from which a click moves an item to the other side by reporting its id. The
 * parent owns the assigned ids; the component keeps only the search text and derives both lists
 * from the props. A single callback serves adding and removing, so the parent must work out the
 * direction from its current ids.
 */
import { memo, type ReactNode, useCallback, useId, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { moveFocusOnRemoval } from '@/ui/list/neighbor-focus'
import { ScrollingList } from '@/ui/list/scrolling-list'
import { someTextMatchesSearch } from '@/ui/menu/menu-row'
import { SearchInput } from '@/ui/search/search-input'
import styles from './extension-pick-list.module.css'

interface PickListItem {
  id: number
  label: string
}

interface ExtensionPickListProps {
  /** The items that can be assigned, in the order of the list. */
  items: readonly PickListItem[]
  /** Labels of items that may already be assigned, but can no longer be added. */
  otherLabels?: ReadonlyMap<number, string>
  /**
   * Their order is the order of the rows in the assigned pane.
   */
  assignedIds: readonly number[]
  /** Whether all items have loaded. Assigned ids without a label then belong to deleted items and are hidden. */
  isListComplete?: boolean
  /**
   * A new function on each render of the parent would defeat the memo, which compares props by
   * identity. The same goes for the lists and the map.
   */
  onToggle: (id: number) => void
  /** The name of the items in the plural, such as "agents". */
  noun: string
  /**
   * Without it there is no limit, and the title shows no maximum.
   */
  maxCount?: number
}

/** A list of the assigned items beside one of the available items. Typing in another field doesn't render it again. */
export const ExtensionPickList = memo(function ExtensionPickList({
  items,
  otherLabels,
  assignedIds,
  isListComplete = false,
  onToggle,
  noun,
  maxCount,
}: ExtensionPickListProps) {
  const { t } = useTranslation()
  const [search, setSearch] = useState('')
  const assigned = useMemo(() => {
    const labels = new Map(items.map(({ id, label }) => [id, label]))
    // Walks the ids rather than the items to keep the order of assignment. The label of an
    // available item wins over one from the other labels. An id without either is dropped once the
    // list is complete; until then it shows as, say, #999, because its item may still be loading.
    return assignedIds.flatMap(id => {
      const label = labels.get(id) ?? otherLabels?.get(id)
      return label === undefined && isListComplete ? [] : { id, label: label ?? `#${id}` }
    })
  }, [items, otherLabels, assignedIds, isListComplete])
  // Counts the visible rows, so hidden ids of deleted items don't use up the limit. With a maximum
  // of 37, the 37th item disables adding. A group already above the maximum is full too, but items
  // can still be removed from it.
  const isFull = maxCount !== undefined && assigned.length >= maxCount
  const textValues = { itemNoun: noun, count: assigned.length, max: maxCount }
  const available = useMemo(() => {
    // The set avoids a scan of the assigned ids for each item. It holds hidden ids as well.
    const assignedIdSet = new Set(assignedIds)
    return items.filter(({ id, label }) => !assignedIdSet.has(id) && someTextMatchesSearch(search, label))
  }, [items, assignedIds, search])

  return (
    <div ref={watchPanes} className={styles.panes}>
      <Pane
        title={t(
          `extensions.pickList.${maxCount === undefined ? 'assigned' : 'assignedWithLimit'}`,
          textValues,
        )}
        items={assigned}
        emptyMessage={t('extensions.pickList.noneAssigned', textValues)}
        action={t('extensions.pickList.remove')}
        onItemClick={onToggle}
      />
      <Pane
        title={t('extensions.pickList.available', { ...textValues, count: available.length })}
        items={available}
        emptyMessage={t(`extensions.pickList.${isFull ? 'maxReached' : 'noneAvailable'}`, textValues)}
        action={t('extensions.common.add')}
        isDisabled={isFull}
        onItemClick={onToggle}
      >
        <SearchInput
          className={styles.search}
          inputLabel={t('extensions.pickList.searchAvailable', textValues)}
          placeholder={t('extensions.pickList.searchAvailable', textValues)}
          value={search}
          onChange={({ label }) => setSearch(label)}
          // Enter in the search field must not submit the form.
          onKeyDown={event => event.key === 'Enter' && event.preventDefault()}
        />
      </Pane>
    </div>
  )
})

/**
 * Defined outside the component so that the ref keeps its identity. With an inline function, React
 * would detach and attach the ref again on each render.
 */
function watchPanes(panes: HTMLDivElement) {
  return moveFocusOnRemoval(panes)
}

interface PaneProps {
  title: string
  items: readonly PickListItem[]
  emptyMessage: string
  action: string
  isDisabled?: boolean
  onItemClick: (id: number) => void
  children?: ReactNode
}

/**
 * The search field sits between the title and the list, so it stays in place when no row matches
 * and the message replaces the list.
 */
function Pane({ title, items, emptyMessage, action, isDisabled = false, onItemClick, children }: PaneProps) {
  const titleId = useId()
  // The renderer changes only with the action, the disabled state or the handler, not with each
  // typed letter. The button's accessible name includes the item's label, since the visible text
  // is the same in all rows.
  const renderRow = useCallback(
    (_index: number, { id, label }: PickListItem) => (
      <div className={styles.row}>
        <span className={styles.label}>{label}</span>
        <VantriButton
          size="sm"
          variant={ButtonVariant.Default_100}
          aria-label={`${action} ${label}`}
          disabled={isDisabled}
          onClick={() => onItemClick(id)}
        >
          {action}
        </VantriButton>
      </div>
    ),
    [action, isDisabled, onItemClick],
  )
  return (
    <section className={styles.pane} aria-labelledby={titleId}>
      <h4 id={titleId} aria-live="polite">
        {title}
      </h4>
      {children}
      {items.length === 0 ? (
        <p className={styles.empty}>{emptyMessage}</p>
      ) : (
        <ScrollingList
          className={styles.list}
          itemData={items}
          getItemKey={getId}
          onBuildItemContent={renderRow}
          showLoaderFooter={false}
        />
      )}
    </section>
  )
}

/**
 * Keys by id keep a row's identity when the removal of another row shifts its index.
 */
const getId = ({ id }: PickListItem) => id
