import { expect, it } from 'vitest'
import {
  parseStoredBoolean,
  parseStoredListOf,
  parseStoredMapOf,
  parseStoredNumber,
  parseStoredObject,
  parseStoredOneOf,
  parseStoredRecordOf,
  parseStoredString,
  type StoredValueParser,
} from './stored-value-parsers'

interface Lot {
  id: number
  label: string
  isQuiet?: boolean
}

const asLot = parseStoredObject<Lot>(
  { id: parseStoredNumber, label: parseStoredString },
  { isQuiet: parseStoredBoolean },
)
const lot = { id: 1, label: 'Hall' }
const UNFIT = [null, 5, '{}', true, [], undefined]

it.each<[string, StoredValueParser<unknown>, stored: unknown, taken: unknown]>([
  ['keeps unknown fields', asLot, { ...lot, floor: 2 }, { ...lot, floor: 2 }],
  ['removes an invalid optional field', asLot, { ...lot, isQuiet: 'yes' }, lot],
  ['rejects an object without a required field', asLot, { id: 1 }, undefined],
  ['removes invalid entries of a list', parseStoredListOf(asLot), [lot, null, { label: 'Hall' }], [lot]],
  [
    'removes invalid fields of a record',
    parseStoredRecordOf(parseStoredBoolean),
    { a: true, b: 'x' },
    { a: true },
  ],
  [
    'removes invalid entries of a map',
    parseStoredMapOf(parseStoredListOf(asLot)),
    new Map<unknown, unknown>([
      [7, [lot]],
      [8, null],
      ['7', [lot]],
    ]),
    new Map([[7, [lot]]]),
  ],
  ['accepts only the given values', parseStoredOneOf('light', 'dark'), 'blue', undefined],
])('%s', (_what, shape, stored, taken) => expect(shape(stored)).toEqual(taken))

it('rejects values of another type', () => {
  expect(UNFIT.filter(value => asLot(value) !== undefined)).toEqual([])
  expect(UNFIT.filter(value => parseStoredMapOf(asLot)(value) !== undefined)).toEqual([])
  expect(UNFIT.filter(value => parseStoredListOf(asLot)(value) !== undefined)).toEqual([[]])
})
