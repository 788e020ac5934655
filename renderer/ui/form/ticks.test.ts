/*
 * Checks that ticks are kept as differences from the stored list.
 */
import { expect, it } from 'vitest'
import { applyTicks, type Ticks, toggle } from './ticks'

it('keeps entries that a colleague has added or removed in the meantime', () => {
  const stored = [1, 2, 3]
  // 2 becomes false, 9 becomes true, and the second 3 cancels the first.
  const ticks = [2, 9, 3, 3].reduce<Ticks>((all, id) => toggle(stored, all, id), new Map())
  expect(applyTicks(stored, ticks)).toEqual([1, 3, 9])
  expect(applyTicks([3, 2, 7], ticks)).toEqual([3, 7, 9])
  expect(applyTicks([9, 1], ticks)).toEqual([9, 1])
})
