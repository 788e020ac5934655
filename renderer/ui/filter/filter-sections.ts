import type { IconComponent } from '../icons/icon-component'

export interface FilterItem {
  /** Identifies the item in its dialog, in every language. */
  id: string
  title: string
  isSelected: boolean
  isDisabled?: boolean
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
  const section = sections[sectionIndex] && cloneFilterSection(sections[sectionIndex])
  const row = section?.rows[rowIndex]
  const item = row?.items[itemIndex]
  if (!section || !row || !item) return sections
  const isSelected = !item.isSelected
  if (section.rule) {
    for (const rowItem of row.items) rowItem.isSelected = false
  }
  item.isSelected = isSelected
  if (section.rule === 'duration') applyDurationExclusivity(section)
  return sections.with(sectionIndex, section)
}

/** Disables what contradicts the selected durations: no call lasts longer than 5 minutes and less than one. */
function applyDurationExclusivity(section: FilterSection): void {
  const [longer, shorter] = section.rows.map(row => row.items)
  if (!longer || !shorter) return
  const longerThan = longer.findIndex(item => item.isSelected)
  const shorterThan = shorter.findIndex(item => item.isSelected)
  const setAllowed = (item: FilterItem, isAllowed: boolean) => {
    item.isDisabled = !isAllowed
    if (!isAllowed) item.isSelected = false
  }
  shorter.forEach((item, index) => {
    setAllowed(item, index > longerThan)
  })
  longer.forEach((item, index) => {
    setAllowed(item, shorterThan < 0 || index < shorterThan)
  })
}

/** Copies a section with its rows and items, so that they can be modified. */
function cloneFilterSection(section: FilterSection): FilterSection {
  return {
    ...section,
    rows: section.rows.map(row => ({ ...row, items: row.items.map(item => ({ ...item })) })),
  }
}

/** Returns a copy of the section in which no item is selected or disabled. */
export function clearFilterSection(section: FilterSection): FilterSection {
  return {
    ...section,
    rows: section.rows.map(row => ({
      ...row,
      items: row.items.map(item => ({ ...item, isSelected: false, isDisabled: false })),
    })),
  }
}

/** Returns the `available` sections, in which items that are also in `edited` keep their state from there. */
export function reapplyFilterSelection(
  edited: readonly FilterSection[],
  available: readonly FilterSection[],
): FilterSection[] {
  const editedItems = new Map(
    edited.flatMap(section => section.rows.flatMap(row => row.items)).map(item => [item.id, item]),
  )
  const restoreState = (item: FilterItem): FilterItem => {
    const { isSelected, isDisabled = false } = editedItems.get(item.id) ?? item
    return { ...item, isSelected, isDisabled }
  }
  return available.map(section => ({
    ...section,
    rows: section.rows.map(row => ({ ...row, items: row.items.map(restoreState) })),
  }))
}

export function listSelectedFilterItems(sections: readonly FilterSection[]): SelectedFilterItem[] {
  return sections.flatMap(section =>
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
