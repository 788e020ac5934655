import { expect, it } from 'vitest'
import { isReservedNumber, proposeNumber } from './extension-numbers'

it('keeps the numbers of services and of parked calls free', () => {
  const isReserved = (number: string) => isReservedNumber(number, { isInUk: false })
  expect(['211', '911', '933', '5900', '5901', '59100', '590000', ' 911 '].filter(isReserved)).toHaveLength(8)
  expect(['', '59', '590', '1911', '9110', '112', '999'].filter(isReserved)).toEqual([])
  expect(['112', ' 999 '].every(number => isReservedNumber(number, { isInUk: true }))).toBe(true)
})

it.each<[string, Partial<Parameters<typeof proposeNumber>[0]>, string]>([
  ['the next one that is no service code', { ofType: ['101', '210'] }, '212'],
  ['the next one that no other extension has', { ofType: ['101'], all: ['101', '102', '103'] }, '104'],
  ['the first one of its type', { start: 300 }, '300'],
  ['three digits at least', { start: 50 }, '100'],
  ['no emergency number', { ofType: ['998'], isInUk: true }, '1000'],
  ['the highest one at most, though it is taken', { ofType: ['99999'] }, '99999'],
  ['nothing of a number that is none', { ofType: ['fax'], start: 500 }, '500'],
])('proposes %s', (_what, numbers, proposed) => {
  const all = numbers.ofType ?? []
  expect(proposeNumber({ ofType: [], all, start: 101, isInUk: false, ...numbers })).toBe(proposed)
})
