import { parseDate } from '@internationalized/date'
import { expect, it } from 'vitest'
import {
  type FilterSection,
  listDisabledFilterItems,
  listSelectedFilterItems,
} from '@/ui/filter/filter-sections'
import { readCallFilter } from '../search/call-search'
import { getCallFilterSections, getParamsWithCallFilters } from './call-filters'

const loadedOptions = {
  users: [
    { id: 2, full_name: 'José Núñez' },
    { id: 3, full_name: 'Mia Hart' },
  ],
  assistants: [{ id: 1, full_name: 'Night assistant' }],
  hasSentiments: true,
}
const pendingOptions = { users: undefined, assistants: undefined, hasSentiments: false }

const getSections = (query: string, options: Parameters<typeof getCallFilterSections>[1] = loadedOptions) =>
  getCallFilterSections(new URLSearchParams(query), options)
const listSelected = (sections: readonly FilterSection[]) =>
  listSelectedFilterItems(sections).map(({ sectionTitle, rowTitle, itemTitle }) =>
    [sectionTitle, rowTitle, itemTitle].filter(Boolean).join(' / '),
  )

it.each([
  ['dir=inbound,internal&miss=1', ['Direction / Inbound', 'Direction / Internal', 'Outcome / Missed']],
  ['miss=yes', []],
  ['miss=0&status=busy,in-progress', ['Outcome / Answered', 'Status / In Progress', 'Status / Busy']],
  [
    'agent_sentiment=Negative&customer_sentiment=positive',
    ['Sentiment / Office / Negative', 'Sentiment / Patient / Positive'],
  ],
  [
    'vmr=1&trnsfr=1&dur_gte=60&dur_lt=600',
    [
      'Call Trait / Voicemail Recorded',
      'Call Trait / Externally Transferred',
      'Duration / Longer Than / 1 minute',
      'Duration / Shorter Than / 10 minutes',
    ],
  ],
  ['u=3,99,99,abc&vp=1', ['AI Agent / Night assistant', 'User / Mia Hart', 'User / Unknown User']],
])('reads the filters of %s, and writes them back from the dialog', (query, selected) => {
  const sections = getSections(query)
  expect(listSelected(sections)).toEqual(selected)
  const rewrittenParams = getParamsWithCallFilters(new URLSearchParams(query), sections)
  expect(listSelected(getSections(rewrittenParams.toString()))).toEqual(selected)
})

it('keeps search, order and dates', () => {
  const query = 'srch=a&sb=started_at&date_range=today'
  expect(getParamsWithCallFilters(new URLSearchParams(`${query}&dir=inbound&u=3&vp=1`), []).toString()).toBe(
    query,
  )
})

it('shows selected people even if they could not be loaded', () => {
  const sections = getSections('u=3&vp=1', pendingOptions)
  expect(listSelected(sections)).toEqual(['AI Agent / Unknown AI Agent', 'User / Unknown User'])
  expect(getParamsWithCallFilters(new URLSearchParams('u=3&vp=1'), sections).toString()).toBe('vp=1&u=3')
})

it('selects the first duration of an older search with several', () => {
  expect(listSelected(getSections('dur_gte=10,300'))).toEqual(['Duration / Longer Than / 10 seconds'])
})

it.each([
  ['dir=outbound&miss=1', ['Missed', 'Answered'], null],
  ['dir=inbound,outbound&miss=1', [], '1'],
])('disables the outcome only for outbound calls: %s', (query, disabledItems, outcome) => {
  const sections = getSections(query)
  const disabled = sections.flatMap(section => listDisabledFilterItems(section, sections))
  expect(disabled.map(({ title }) => title)).toEqual(disabledItems)
  const params = new URLSearchParams(query)
  expect(getParamsWithCallFilters(params, sections).get('miss')).toBe(outcome)
  // The list shows the same calls as after applying the dialog.
  expect(readCallFilter(params, parseDate('2027-01-02')).is_missed).toBe(outcome ? true : undefined)
})

it('shows sections only for loaded options, and sentiments only if they are available or selected', () => {
  const titles = (sections: FilterSection[]) => sections.map(({ title }) => title)
  expect(titles(getSections('', pendingOptions))).toEqual([
    'Direction',
    'Outcome',
    'Status',
    'Call Trait',
    'Duration',
  ])
  expect(titles(getSections('agent_sentiment=neutral', pendingOptions))).toContain('Sentiment')
})
