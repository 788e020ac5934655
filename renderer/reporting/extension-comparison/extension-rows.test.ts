import { expect, it } from 'vitest'
import type { Extension } from '@/core/service/extensions'
import { createExtensionLabelFormatters } from './extension-names'
import { createExtensionReportRows, getExtensionReportTotals } from './extension-rows'

const extension = (number: string, name: string): Extension => ({
  id: Number(number),
  uuid: number,
  type: 'ExtensionLine',
  number,
  name,
})
const results = [extension('101', 'Front Desk'), extension('110', 'Back Office'), extension('111', '')]
const page = { count: 3, next: null, previous: null, results }

it.each([
  ['all extensions are known', page, '250 (Retired)'],
  ['there are more than were loaded', { ...page, count: 1200 }, '250'],
  ['the names could not be loaded', undefined, '250'],
])('marks a missing extension as retired only if the list is complete: %s', (_case, known, label) => {
  expect(createExtensionLabelFormatters(known).getReportLabel('250')).toBe(label)
})

it('sorts by label, and finds the first extension with the most calls', () => {
  const counts = { calls: 40, seconds: 89 }
  const rows = createExtensionReportRows(
    ['101', '111', '110'].map(extension => ({ extension, counts })),
    createExtensionLabelFormatters(page).getReportLabel,
  )
  expect(rows.map(({ label }) => label)).toEqual(['111', 'Back Office (110)', 'Front Desk (101)'])
  // The rounded minutes of the rows only add up to 3.
  expect(getExtensionReportTotals(rows)).toMatchObject({ calls: 120, minutes: 4, top: { label: '111' } })
  expect(getExtensionReportTotals([]).top).toBeUndefined()
})
