/*
 * Checks that the parsers drop only the invalid parts of a stored value, and return undefined when
 * the value as a whole has the wrong shape. The table pairs one parser with one input per row, and
 * some rows pass `parseLot` into the list and map parsers to cover nesting. The last test feeds
 * one list of unsuitable values to the object, map and list parsers.
 */
import { expect, it } from 'vitest'
import {
  createStoredEnumParser,
  createStoredListParser,
  createStoredMapParser,
  createStoredObjectParser,
  createStoredRecordParser,
  parseStoredBoolean,
  parseStoredNumber,
  parseStoredString,
  type StoredValueParser,
} from './stored-value-parsers'

interface Lot {
  id: number
  label: string
  isQuiet?: boolean
}

const parseLot = createStoredObjectParser<Lot>(
  { id: parseStoredNumber, label: parseStoredString },
  { isQuiet: parseStoredBoolean },
)
const lot = { id: 1, label: 'Hall' }
/**
 * `[]` is included because `typeof []` is 'object', so the object parser needs its own array check
 * to reject it.
 */
const INVALID_VALUES = [null, 5, '{}', true, [], undefined]

// In the map row, key 8 goes because null is no list, and the text key '7' goes although its value
// is valid, since only numeric keys stay.
it.each<[string, StoredValueParser<unknown>, stored: unknown, expected: unknown]>([
  ['keeps unknown fields', parseLot, { ...lot, floor: 2 }, { ...lot, floor: 2 }],
  ['removes an invalid optional field', parseLot, { ...lot, isQuiet: 'yes' }, lot],
  ['rejects an object without a required field', parseLot, { id: 1 }, undefined],
  [
    'removes invalid entries of a list',
    createStoredListParser(parseLot),
    [lot, null, { label: 'Hall' }],
    [lot],
  ],
  [
    'removes invalid fields of a record',
    createStoredRecordParser(parseStoredBoolean),
    { a: true, b: 'x' },
    { a: true },
  ],
  [
    'removes invalid entries of a map',
    createStoredMapParser(createStoredListParser(parseLot)),
    new Map<unknown, unknown>([
      [7, [lot]],
      [8, null],
      ['7', [lot]],
    ]),
    new Map([[7, [lot]]]),
  ],
  ['accepts only the given values', createStoredEnumParser('light', 'dark'), 'blue', undefined],
])('%s', (_what, parse, stored, expected) => expect(parse(stored)).toEqual(expected))

it('rejects values of another type', () => {
  expect(INVALID_VALUES.filter(value => parseLot(value) !== undefined)).toEqual([])
  expect(INVALID_VALUES.filter(value => createStoredMapParser(parseLot)(value) !== undefined)).toEqual([])
  // An empty array is a valid list without entries, so the filter keeps that one value, hence
  // `[[]]`.
  expect(INVALID_VALUES.filter(value => createStoredListParser(parseLot)(value) !== undefined)).toEqual([[]])
})
