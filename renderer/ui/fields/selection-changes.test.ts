/*
 * Checks that toggles recorded against one list of ids still give the right result when the list
 * has changed since.
 */
import { expect, it } from 'vitest'
import { applySelectionChanges, type SelectionChanges, toggleSelectionChange } from './selection-changes'

it('keeps entries that a colleague has added or removed in the meantime', () => {
  const stored = [1, 2, 3]
  // The second toggle of 3 cancels the first, which leaves 2 as deselected and 9 as selected.
  const changes = [2, 9, 3, 3].reduce<SelectionChanges>(
    (all, id) => toggleSelectionChange(stored, all, id),
    new Map(),
  )
  expect(applySelectionChanges(stored, changes)).toEqual([1, 3, 9])
  expect(applySelectionChanges([3, 2, 7], changes)).toEqual([3, 7, 9])
  expect(applySelectionChanges([9, 1], changes)).toEqual([9, 1])
})
