import { expect, it } from 'vitest'
import {
  countSelectedFilterItems,
  type FilterRules,
  type FilterSection,
  filterItemKey,
  listSelectedFilterItems,
  type SelectedFilterItem,
  toggleFilterItem,
} from './filter-sections'

const RULES: FilterRules = {
  singleSelectSectionTitle: 'Outcome',
  durationSectionTitle: 'Duration',
  longerThanRowTitle: 'Longer',
  shorterThanRowTitle: 'Shorter',
}

function section(title: string, rows: Record<string, string[]>): FilterSection {
  return {
    title,
    rows: Object.entries(rows).map(([rowTitle, items]) => ({
      title: rowTitle,
      items: items.map(item => ({ title: item, data: item, isSelected: false })),
    })),
  }
}

const TIMES = ['10 s', '1 min', '5 min', '10 min']
const SECTIONS = [
  section('Outcome', { '': ['Missed', 'Answered'] }),
  section('Status', { '': ['Busy', 'Failed'] }),
  section('Duration', { Longer: TIMES, Shorter: TIMES }),
]

/** Presses these items one after the other, each given as "section, row, item". */
function press(...positions: [number, number, number][]) {
  return positions.reduce<readonly FilterSection[]>(
    (sections, [sectionIndex, rowIndex, itemIndex]) =>
      toggleFilterItem(sections, { sectionIndex, rowIndex, itemIndex }, RULES),
    SECTIONS,
  )
}

const nameOf = ({ rowTitle, itemTitle }: SelectedFilterItem) => `${rowTitle} ${itemTitle}`.trim()
const selected = (sections: readonly FilterSection[]) => listSelectedFilterItems(sections).map(nameOf)

const disabled = (sections: readonly FilterSection[]) =>
  (sections[2]?.rows ?? []).flatMap(row =>
    row.items.filter(item => item.isDisabled).map(item => `${row.title} ${item.title}`),
  )

it('selects one outcome or none, and any status', () => {
  expect(selected(press([0, 0, 1], [0, 0, 0]))).toEqual(['Missed'])
  expect(selected(press([0, 0, 0], [0, 0, 0]))).toEqual([])
  expect(countSelectedFilterItems(press([1, 0, 0], [1, 0, 1]))).toBe(2)
})

it('switches off the durations that contradict the chosen ones', () => {
  const upTo5 = press([2, 1, 2])
  expect(disabled(upTo5)).toEqual(['Longer 5 min', 'Longer 10 min'])
  const from1 = press([2, 1, 2], [2, 0, 1])
  expect(selected(from1)).toEqual(['Longer 1 min', 'Shorter 5 min'])
  expect(disabled(from1)).toEqual(['Longer 5 min', 'Longer 10 min', 'Shorter 10 s', 'Shorter 1 min'])
  expect(disabled(press([2, 1, 2], [2, 1, 2]))).toEqual([])
})

it('leaves the given sections alone, and shares those that do not change', () => {
  const before = structuredClone(SECTIONS)
  const next = press([2, 0, 1])
  expect(SECTIONS).toEqual(before)
  expect(next[0]).toBe(SECTIONS[0])
  expect(press([0, 0, 9])).toBe(SECTIONS)
})

it('tells the same item in two places apart', () => {
  const item = { title: 'Negative' }
  expect(filterItemKey('Sentiment', 'Office', item)).toBe('["Sentiment","Office","Negative",null]')
  expect(filterItemKey('Sentiment', 'Patient', item)).not.toBe(filterItemKey('Sentiment', 'Office', item))
})
