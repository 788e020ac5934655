/*
 * Exercises toggling, disabling, listing and reapplying of filter items on plain section data,
 * without rendering. The tests mostly start from the shared `SECTIONS`, run a series of presses
 * over it and compare the names of the selected items or the ids of the disabled ones. As toggling
 * returns new sections, `SECTIONS` stays unchanged and the tests don't depend on their order.
 */
import { expect, it } from 'vitest'
import {
  countSelectedFilterItems,
  type FilterSection,
  listDisabledFilterItems,
  listSelectedFilterItems,
  reapplyFilterSelection,
  type SelectedFilterItem,
  toggleFilterItem,
} from './filter-sections'

/**
 * The row title is part of the id, so `Longer 5 min` and `Shorter 5 min` differ although both
 * items have the same title. With an empty row title the id starts with a space. Ids must be
 * unique across sections, because `reapplyFilterSelection` looks items up by id alone.
 */
function section(title: string, rows: Record<string, string[]>, rule?: FilterSection['rule']): FilterSection {
  return {
    id: title,
    title,
    ...(rule && { rule }),
    rows: Object.entries(rows).map(([rowTitle, items]) => ({
      title: rowTitle,
      items: items.map(item => ({ id: `${rowTitle} ${item}`, title: item, isSelected: false })),
    })),
  }
}

const TIMES = ['10 s', '1 min', '5 min', '10 min']
const SECTIONS = [
  section('Outcome', { '': ['Missed', 'Answered'] }, 'one-per-row'),
  section('Status', { '': ['Busy', 'Failed'] }),
  section('Duration', { Longer: TIMES, Shorter: TIMES }, 'duration'),
]

/** Presses these items one after the other, each given as "section, row, item". */
function press(...positions: [number, number, number][]) {
  return positions.reduce<readonly FilterSection[]>(
    (sections, [sectionIndex, rowIndex, itemIndex]) =>
      toggleFilterItem(sections, { sectionIndex, rowIndex, itemIndex }),
    SECTIONS,
  )
}

const getName = ({ rowTitle, itemTitle }: SelectedFilterItem) => `${rowTitle} ${itemTitle}`.trim()
const selected = (sections: readonly FilterSection[]) => listSelectedFilterItems(sections).map(getName)

const disabled = (sections: readonly FilterSection[]) =>
  sections.flatMap(each => listDisabledFilterItems(each, sections).map(item => item.id))

it('allows one selected outcome at most, but several statuses', () => {
  expect(selected(press([0, 0, 1], [0, 0, 0]))).toEqual(['Missed'])
  expect(selected(press([0, 0, 0], [0, 0, 0]))).toEqual([])
  expect(countSelectedFilterItems(press([1, 0, 0], [1, 0, 1]))).toBe(2)
})

it('disables the durations that contradict the selected ones', () => {
  // Shorter 5 min has index 2, which rules out the longer items from index 2 on: 5 min and 10 min.
  const upTo5 = press([2, 1, 2])
  expect(disabled(upTo5)).toEqual(['Longer 5 min', 'Longer 10 min'])
  const from1 = press([2, 1, 2], [2, 0, 1])
  expect(selected(from1)).toEqual(['Longer 1 min', 'Shorter 5 min'])
  // Longer 1 min has index 1, so the shorter items up to index 1 are now ruled out as well.
  expect(disabled(from1)).toEqual(['Longer 5 min', 'Longer 10 min', 'Shorter 10 s', 'Shorter 1 min'])
  expect(disabled(press([2, 1, 2], [2, 1, 2]))).toEqual([])
  // A link contains a contradiction, and the user can deselect either duration.
  expect(disabled(press([2, 0, 3], [2, 1, 0]))).not.toContain('Longer 10 min')
  expect(disabled(press([2, 0, 3], [2, 1, 0]))).not.toContain('Shorter 10 s')
})

it('disables the items of a section while a selection elsewhere excludes them, and does not count them', () => {
  const [outcome, status] = SECTIONS as [FilterSection, FilterSection]
  const isBusySelected = (sections: readonly FilterSection[]) =>
    sections[1]?.rows[0]?.items[0]?.isSelected === true
  // Toggling spreads the section, so `isDisabled` survives in the sections that a press returns.
  const sections = [{ ...outcome, isDisabled: isBusySelected }, status]
  const press = (all: readonly FilterSection[], sectionIndex: number) =>
    toggleFilterItem(all, { sectionIndex, rowIndex: 0, itemIndex: 0 })
  const missed = press(sections, 0)
  expect([disabled(missed), selected(missed)]).toEqual([[], ['Missed']])
  const missedAndBusy = press(missed, 1)
  // Missed keeps `isSelected` while Busy disables its section, and is merely left out of the
  // listing. Deselecting Busy therefore brings it back.
  expect([disabled(missedAndBusy), selected(missedAndBusy)]).toEqual([[' Missed', ' Answered'], ['Busy']])
  expect(selected(press(missedAndBusy, 1))).toEqual(['Missed'])
})

it('deselects a duration when another one in its row is selected', () => {
  expect(selected(press([2, 0, 0], [2, 0, 2]))).toEqual(['Longer 5 min'])
  expect(selected(press([2, 1, 3], [2, 1, 1]))).toEqual(['Shorter 1 min'])
})

it('does not modify the given sections, and reuses those that do not change', () => {
  const before = structuredClone(SECTIONS)
  const next = press([2, 0, 1])
  expect(SECTIONS).toEqual(before)
  expect(next[0]).toBe(SECTIONS[0])
  // There is no item 9, so the same array is returned, not a copy.
  expect(press([0, 0, 9])).toBe(SECTIONS)
})

it('keeps the selection when the language changes and a section is added', () => {
  const people = section('Personne', { '': ['Mia'] })
  const french = [...SECTIONS, people].map(section => ({
    ...section,
    rows: section.rows.map(row => ({
      ...row,
      items: row.items.map(item => ({ ...item, title: `${item.title} (fr)` })),
    })),
  }))
  // Items are matched by id, as the titles differ. The item of the added section has no match and
  // keeps its own state.
  const merged = reapplyFilterSelection(press([0, 0, 1], [2, 0, 1]), french)
  expect(selected(merged)).toEqual(['Answered (fr)', 'Longer 1 min (fr)'])
  expect(disabled(merged)).toEqual(['Shorter 10 s', 'Shorter 1 min'])
  expect(merged).toHaveLength(4)
})
