// The unsaved changes to a list of checkboxes, such as the members of a group. They are stored separately from the
// saved ids, which a colleague may change in the meantime.
/** The ids whose selection has changed, each with whether it is selected now. */
export type SelectionChanges<Id = number> = ReadonlyMap<Id, boolean>

export const NO_SELECTION_CHANGES: SelectionChanges = new Map()

export function toggleSelectionChange<Id>(
  stored: readonly Id[],
  changes: SelectionChanges<Id>,
  id: Id,
): SelectionChanges<Id> {
  const next = new Map(changes)
  const isStored = stored.includes(id)
  const isSelected = !(changes.get(id) ?? isStored)
  next.delete(id)
  if (isSelected !== isStored) next.set(id, isSelected)
  return next
}

/** Returns the stored ids that are still selected, in their order, followed by the added ones. */
export function applySelectionChanges<Id>(stored: readonly Id[], changes: SelectionChanges<Id>): Id[] {
  const added = [...changes]
    .filter(([id, isSelected]) => isSelected && !stored.includes(id))
    .map(([id]) => id)
  return [...stored.filter(id => changes.get(id) !== false), ...added]
}
