/*
 * Checks which numbers are reserved and which number is proposed for a new extension, inside and
 * outside the UK.
 */
import { expect, it } from 'vitest'
import { isReservedNumber, proposeExtensionNumber } from './extension-numbers'

it('reserves the numbers of services and of parked calls', () => {
  const isReserved = (number: string) => isReservedNumber(number, { isInUk: false })
  // The count of eight means that no input was filtered out, including the one with spaces around
  // it.
  expect(['211', '911', '933', '5900', '5901', '59100', '590000', ' 911 '].filter(isReserved)).toHaveLength(8)
  // '590' has only one digit after 59, and the pattern needs two. 112 and 999 are reserved only in
  // the UK.
  expect(['', '59', '590', '1911', '9110', '112', '999'].filter(isReserved)).toEqual([])
  expect(['112', ' 999 '].every(number => isReservedNumber(number, { isInUk: true }))).toBe(true)
})

// After 210 comes 211, a service code, so 212 is proposed. After 99999 the result is capped.
it.each<[string, Partial<Parameters<typeof proposeExtensionNumber>[0]>, string]>([
  ['the next number that is no service code', { sameTypeNumbers: ['101', '210'] }, '212'],
  [
    'the next number that no other extension has',
    { sameTypeNumbers: ['101'], allNumbers: ['101', '102', '103'] },
    '104',
  ],
  ['the first number of its type', { firstNumber: 300 }, '300'],
  ['at least three digits', { firstNumber: 50 }, '100'],
  ['no emergency number', { sameTypeNumbers: ['998'], isInUk: true }, '1000'],
  ['at most the highest number, even if it is taken', { sameTypeNumbers: ['99999'] }, '99999'],
  [
    'the first number if an existing one has no digits',
    { sameTypeNumbers: ['fax'], firstNumber: 500 },
    '500',
  ],
])('proposes %s', (_what, numbers, expected) => {
  const allNumbers = numbers.sameTypeNumbers ?? []
  // The row is spread last, so its values replace these defaults.
  expect(
    proposeExtensionNumber({ sameTypeNumbers: [], allNumbers, firstNumber: 101, isInUk: false, ...numbers }),
  ).toBe(expected)
})
