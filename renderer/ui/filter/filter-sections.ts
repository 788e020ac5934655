import type { IconComponent } from '../icons/icon-component'

export interface FilterItem {
  /** Identifies the item in its dialog, in every language. */
  id: string
  title: string
  isSelected: boolean
  icon?: IconComponent
}

interface FilterRow {
  title?: string
  items: FilterItem[]
}

export interface FilterSection {
  id: string
  title: string
  rows: FilterRow[]
  /**
   * `one-per-row`: only one item in each row can be selected.
   * `duration`: like `one-per-row`, and a selected item disables the contradictory ones in the other row. The rows must
   * be "longer than" and "shorter than", both with the same durations, the shortest first.
   */
  rule?: 'one-per-row' | 'duration'
  /** Whether the selection in other sections excludes all items of this one. They then don't count as selected. */
  isDisabled?: (sections: readonly FilterSection[]) => boolean
}

export interface FilterItemPosition {
  sectionIndex: number
  rowIndex: number
  itemIndex: number
}

export interface SelectedFilterItem {
  sectionTitle: string
  rowTitle: string | undefined
  itemTitle: string
  item: FilterItem
}

/** Selects or deselects an item. Returns new sections and does not modify the given ones. */
export function toggleFilterItem(
  sections: readonly FilterSection[],
  { sectionIndex, rowIndex, itemIndex }: FilterItemPosition,
): readonly FilterSection[] {
  const section = sections[sectionIndex]
  const toggled = section?.rows[rowIndex]?.items[itemIndex]
  if (!section || !toggled) return sections
  const changeItem = (item: FilterItem): FilterItem => {
    if (item === toggled) return { ...item, isSelected: !item.isSelected }
    return section.rule ? { ...item, isSelected: false } : item
  }
  const rows = section.rows.map((row, index) =>
    index === rowIndex ? { ...row, items: row.items.map(changeItem) } : row,
  )
  return sections.with(sectionIndex, { ...section, rows })
}

/**
 * Returns the items of a section that can't be selected beside the other selected ones: no call lasts longer than
 * 5 minutes and less than one.
 */
export function listDisabledFilterItems(
  section: FilterSection,
  sections: readonly FilterSection[],
): FilterItem[] {
  const rows = section.rows.map(row => row.items)
  if (section.isDisabled?.(sections)) return rows.flat()
  if (section.rule !== 'duration') return []
  const [longer = [], shorter = []] = rows
  const longerThan = longer.findIndex(item => item.isSelected)
  const shorterThan = shorter.findIndex(item => item.isSelected)
  const contradictory = [
    ...longer.filter((_item, index) => shorterThan >= 0 && index >= shorterThan),
    ...shorter.filter((_item, index) => index <= longerThan),
  ]
  // A link may contain contradictory durations, which the user must be able to deselect.
  return contradictory.filter(item => !item.isSelected)
}

/** Returns a copy of the section in which no item is selected. */
export function clearFilterSection(section: FilterSection): FilterSection {
  return {
    ...section,
    rows: section.rows.map(row => ({
      ...row,
      items: row.items.map(item => ({ ...item, isSelected: false })),
    })),
  }
}

/** Returns the `available` sections, in which items that are also in `edited` are selected as there. */
export function reapplyFilterSelection(
  edited: readonly FilterSection[],
  available: readonly FilterSection[],
): FilterSection[] {
  const editedItems = new Map(
    edited.flatMap(section => section.rows.flatMap(row => row.items)).map(item => [item.id, item]),
  )
  const restoreSelection = (item: FilterItem): FilterItem => ({
    ...item,
    isSelected: (editedItems.get(item.id) ?? item).isSelected,
  })
  return available.map(section => ({
    ...section,
    rows: section.rows.map(row => ({ ...row, items: row.items.map(restoreSelection) })),
  }))
}

export function listSelectedFilterItems(sections: readonly FilterSection[]): SelectedFilterItem[] {
  const enabledSections = sections.filter(section => !section.isDisabled?.(sections))
  return enabledSections.flatMap(section =>
    section.rows.flatMap(row =>
      row.items
        .filter(item => item.isSelected)
        .map(item => ({
          sectionTitle: section.title,
          rowTitle: row.title,
          itemTitle: item.title,
          item,
        })),
    ),
  )
}

export function countSelectedFilterItems(sections: readonly FilterSection[]): number {
  return listSelectedFilterItems(sections).length
}
