// The unsaved changes to a list of checkboxes, such as the members of a group, by id. They are stored separately from
// the saved ids, which a colleague may change in the meantime.
export type SelectionChanges = ReadonlyMap<number, boolean>

export const NO_SELECTION_CHANGES: SelectionChanges = new Map()

export function toggleSelection(
  stored: readonly number[],
  ticks: SelectionChanges,
  id: number,
): SelectionChanges {
  const next = new Map(ticks)
  const isStored = stored.includes(id)
  const isTicked = !(ticks.get(id) ?? isStored)
  next.delete(id)
  if (isTicked !== isStored) next.set(id, isTicked)
  return next
}

/** Returns the stored ids that are still selected, in their order, followed by the added ones. */
export function applySelectionChanges(stored: readonly number[], ticks: SelectionChanges): number[] {
  const added = [...ticks].filter(([id, isTicked]) => isTicked && !stored.includes(id)).map(([id]) => id)
  return [...stored.filter(id => ticks.get(id) !== false), ...added]
}
