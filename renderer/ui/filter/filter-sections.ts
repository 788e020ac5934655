import type { IconComponent } from '../icons/icon-component'

export interface FilterItem {
  title: string
  /** What the page asks its service for. */
  data?: boolean | number | string | readonly (number | string)[]
  isSelected: boolean
  isDisabled?: boolean
  icon?: IconComponent
}

interface FilterRow {
  title?: string
  items: FilterItem[]
}

export interface FilterSection {
  title: string
  rows: FilterRow[]
}

export interface FilterItemPosition {
  sectionIndex: number
  rowIndex: number
  itemIndex: number
}

/** The sections and rows with a rule of their own, by their titles. */
export interface FilterRules {
  /** At most one item of each row. */
  singleSelectSectionTitle: string
  durationSectionTitle: string
  longerThanRowTitle: string
  shorterThanRowTitle: string
}

export interface SelectedFilterItem {
  sectionTitle: string
  rowTitle: string | undefined
  itemTitle: string
  item: FilterItem
}

/** The sections with this item selected, or no longer; those given stay as they are. */
export function toggleFilterItem(
  sections: readonly FilterSection[],
  { sectionIndex, rowIndex, itemIndex }: FilterItemPosition,
  rules: FilterRules,
): readonly FilterSection[] {
  const section = sections[sectionIndex] && cloneFilterSections(sections[sectionIndex])
  const row = section?.rows[rowIndex]
  const item = row?.items[itemIndex]
  if (!section || !row || !item) return sections
  const isSelected = !item.isSelected
  if (section.title === rules.singleSelectSectionTitle) {
    for (const neighbour of row.items) neighbour.isSelected = false
  }
  item.isSelected = isSelected
  if (section.title === rules.durationSectionTitle) applyDurationExclusivity(section, rules)
  return sections.with(sectionIndex, section)
}

/**
 * Switches off what contradicts the selected bounds: nothing lasts longer than 5 minutes and less than one. Both rows
 * list the same durations, the shortest first. Changes the given section.
 */
function applyDurationExclusivity(section: FilterSection, rules: FilterRules): void {
  const longer = section.rows.find(row => row.title === rules.longerThanRowTitle)?.items
  const shorter = section.rows.find(row => row.title === rules.shorterThanRowTitle)?.items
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

/** What is offered now; whatever was offered before stays as it was edited. */
export function keepFilterChoices(
  edited: readonly FilterSection[],
  offered: readonly FilterSection[],
): FilterSection[] {
  const known = new Map<string, FilterItem>()
  for (const { title, rows } of edited) {
    for (const row of rows) {
      for (const item of row.items) known.set(filterItemKey(title, row.title, item), item)
    }
  }
  return offered.map(section => ({
    ...section,
    rows: section.rows.map(row => ({
      ...row,
      items: row.items.map(item => known.get(filterItemKey(section.title, row.title, item)) ?? item),
    })),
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

/** Tells an applied filter from every other. */
export function filterItemKey(
  sectionTitle: string | undefined,
  rowTitle: string | undefined,
  item: Pick<FilterItem, 'title' | 'data'>,
): string {
  return JSON.stringify([sectionTitle ?? '', rowTitle ?? '', item.title, item.data ?? null])
}
