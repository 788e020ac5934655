import { expect, it } from 'vitest'
import { createPhoneNumberReportRows } from './number-rows'

it.each([
  ['+12025550147', '+1 (202) 555-0147'],
  ['2025550147', '(202) 555-0147'],
  ['12025550147', '(202) 555-0147'],
  ['*72', '*72'],
  ['2001', '2001'],
  ['+442071234567', '+442071234567'],
  ['+4721234567', '+4721234567'],
  ['', 'Unknown'],
])('shows %s as %s', (phoneNumber, shown) => {
  const [row] = createPhoneNumberReportRows([{ phoneNumber, counts: {} }], {
    numbers: undefined,
    selectedNumbers: [],
  })
  expect(row?.displayNumber).toBe(shown)
})

it('sorts numbers by calls, shows their names, and lists selected ones without calls last', () => {
  const number = { id: 1, pbx_id: 7, number_for_display: '' }
  const rows = createPhoneNumberReportRows(
    [
      { phoneNumber: '2001', counts: { calls: 2, seconds: 45 } },
      { phoneNumber: '2002', counts: { calls: 5, seconds: 0 } },
      { phoneNumber: '2003', counts: { calls: 5 } },
    ],
    {
      numbers: [
        { ...number, number: '2001', name: 'Main' },
        { ...number, number: '2002', name: '' },
      ],
      selectedNumbers: ['2009', '2001'],
    },
  )
  expect(rows.map(({ name, calls, averageSeconds }) => [name, calls, averageSeconds])).toEqual([
    ['2002', 5, 0],
    ['2003', 5, 0],
    ['Main', 2, 23],
    ['2009', 0, 0],
  ])
})
