/*
 * Runs shapes on stored values and compares the part that they keep. Invalid entries and optional
 * fields disappear one by one, while a missing required field or a value of the wrong type makes
 * the whole result undefined.
 */
import { expect, it } from 'vitest'
import {
  asBoolean,
  asListOf,
  asMapOf,
  asNumber,
  asObject,
  asOneOf,
  asRecordOf,
  asString,
  type Shape,
} from './stored-shapes'

interface Lot {
  id: number
  label: string
  isQuiet?: boolean
}

const asLot = asObject<Lot>({ id: asNumber, label: asString }, { isQuiet: asBoolean })
const lot = { id: 1, label: 'Hall' }
const UNFIT = [null, 5, '{}', true, [], undefined]

// In the map case, key 8 goes because `null` is no list, and the string key `'7'` goes because
// only numeric keys are kept.
it.each<[string, Shape<unknown>, stored: unknown, taken: unknown]>([
  ['keeps unknown fields', asLot, { ...lot, floor: 2 }, { ...lot, floor: 2 }],
  ['removes an invalid optional field', asLot, { ...lot, isQuiet: 'yes' }, lot],
  ['rejects an object without a required field', asLot, { id: 1 }, undefined],
  ['removes invalid entries of a list', asListOf(asLot), [lot, null, { label: 'Hall' }], [lot]],
  ['removes invalid fields of a record', asRecordOf(asBoolean), { a: true, b: 'x' }, { a: true }],
  [
    'removes invalid entries of a map',
    asMapOf(asListOf(asLot)),
    new Map<unknown, unknown>([
      [7, [lot]],
      [8, null],
      ['7', [lot]],
    ]),
    new Map([[7, [lot]]]),
  ],
  ['accepts only the given values', asOneOf('light', 'dark'), 'blue', undefined],
])('%s', (_what, shape, stored, taken) => expect(shape(stored)).toEqual(taken))

it('rejects values of another type', () => {
  expect(UNFIT.filter(value => asLot(value) !== undefined)).toEqual([])
  expect(UNFIT.filter(value => asMapOf(asLot)(value) !== undefined)).toEqual([])
  // The empty array is a valid list without entries, so it alone passes.
  expect(UNFIT.filter(value => asListOf(asLot)(value) !== undefined)).toEqual([[]])
})
