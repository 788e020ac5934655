/*
 * Compares pairs that are equal by content, and pairs that differ in only one respect, such as
 * type, length or key.
 */
import { expect, it } from 'vitest'
import { deepEqual } from './deep-equal'

/**
 * Both sets must hold this same object, since an equal copy isn't found in a set.
 */
const member = { id: 1 }
/**
 * Builds new objects on each call, so a match can't come from identity.
 */
const filters = (range: string) => ({ from: new Date(range), extensions: [12, { id: 14 }], search: null })

it.each([
  [true, filters('2026-05-09'), filters('2026-05-09')],
  [false, filters('2026-05-09'), filters('2026-05-10')],
  [true, new Map([['a', { id: 1 }]]), new Map([['a', { id: 1 }]])],
  [false, new Map([['a', undefined]]), new Map([['b', undefined]])],
  [true, new Set([member]), new Set([member])],
  [false, new Set([{ id: 1 }]), new Set([{ id: 1 }])],
  [false, { a: undefined }, { b: undefined }],
  [false, [1, 2], [1, 2, 3]],
  [false, [], {}],
  [false, {}, new Date(0)],
  [false, null, undefined],
  [false, 1, '1'],
  [false, Number.NaN, Number.NaN],
])('returns %s for %o and %o', (isEqual, left, right) => {
  expect(deepEqual(left, right)).toBe(isEqual)
})
