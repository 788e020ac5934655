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
   * `one-per-row`: a selected item replaces the other one of its row.
   * `duration`: so does a selected duration, and it disables those of the other row that contradict it. The rows are
   * "longer than" and "shorter than", and both list the same durations, the shortest first.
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

/** Returns the sections with this item selected, or no longer. The given ones stay as they are. */
export function toggleFilterItem(
  sections: readonly FilterSection[],
  { sectionIndex, rowIndex, itemIndex }: FilterItemPosition,
): readonly FilterSection[] {
  const section = sections[sectionIndex] && cloneFilterSections(sections[sectionIndex])
  const row = section?.rows[rowIndex]
  const item = row?.items[itemIndex]
  if (!section || !row || !item) return sections
  const isSelected = !item.isSelected
  if (section.rule) {
    for (const neighbour of row.items) neighbour.isSelected = false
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
  const allow = (item: FilterItem, isAllowed: boolean) => {
    item.isDisabled = !isAllowed
    if (!isAllowed) item.isSelected = false
  }
  shorter.forEach((item, index) => {
    allow(item, index > longerThan)
  })
  longer.forEach((item, index) => {
    allow(item, shorterThan < 0 || index < shorterThan)
  })
}

/** A copy whose rows and items may be changed. */
function cloneFilterSections(section: FilterSection): FilterSection {
  return {
    ...section,
    rows: section.rows.map(row => ({ ...row, items: row.items.map(item => ({ ...item })) })),
  }
}

/** The section with nothing selected and everything open to choice. */
export function clearFilterSection(section: FilterSection): FilterSection {
  return {
    ...section,
    rows: section.rows.map(row => ({
      ...row,
      items: row.items.map(item => ({ ...item, isSelected: false, isDisabled: false })),
    })),
  }
}

/** Returns what is offered now, in the current language. Items that were offered before keep their edited state. */
export function keepFilterChoices(
  edited: readonly FilterSection[],
  offered: readonly FilterSection[],
): FilterSection[] {
  const editedItems = new Map(
    edited.flatMap(section => section.rows.flatMap(row => row.items)).map(item => [item.id, item]),
  )
  const keepState = (item: FilterItem): FilterItem => {
    const { isSelected, isDisabled = false } = editedItems.get(item.id) ?? item
    return { ...item, isSelected, isDisabled }
  }
  return offered.map(section => ({
    ...section,
    rows: section.rows.map(row => ({ ...row, items: row.items.map(keepState) })),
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
