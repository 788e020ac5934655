import { expect, it } from 'vitest'
import {
  asFlag,
  asListOf,
  asMapOf,
  asNumber,
  asObject,
  asOneOf,
  asRecordOf,
  asText,
  type Shape,
} from './stored-shapes'

interface Lot {
  id: number
  label: string
  isQuiet?: boolean
}

const asLot = asObject<Lot>({ id: asNumber, label: asText }, { isQuiet: asFlag })
const lot = { id: 1, label: 'Hall' }
const UNFIT = [null, 5, '{}', true, [], undefined]

it.each<[string, Shape<unknown>, stored: unknown, taken: unknown]>([
  ['keeps fields that a later version has added', asLot, { ...lot, floor: 2 }, { ...lot, floor: 2 }],
  ['leaves out an optional field that is wrong', asLot, { ...lot, isQuiet: 'yes' }, lot],
  ['takes nothing without a needed field', asLot, { id: 1 }, undefined],
  ['drops the wrong entries of a list', asListOf(asLot), [lot, null, { label: 'Hall' }], [lot]],
  ['drops the wrong fields of a record', asRecordOf(asFlag), { a: true, b: 'x' }, { a: true }],
  [
    'drops the wrong entries of a map',
    asMapOf(asListOf(asLot)),
    new Map<unknown, unknown>([
      [7, [lot]],
      [8, null],
      ['7', [lot]],
    ]),
    new Map([[7, [lot]]]),
  ],
  ['takes only what can be chosen', asOneOf('light', 'dark'), 'blue', undefined],
])('%s', (_what, shape, stored, taken) => expect(shape(stored)).toEqual(taken))

it('takes nothing of another kind', () => {
  expect(UNFIT.filter(value => asLot(value) !== undefined)).toEqual([])
  expect(UNFIT.filter(value => asMapOf(asLot)(value) !== undefined)).toEqual([])
  expect(UNFIT.filter(value => asListOf(asLot)(value) !== undefined)).toEqual([[]])
})
