// What somebody has ticked and unticked in a list of members or groups, by their ids. What is stored may change
// meanwhile.
export type Ticks = ReadonlyMap<number, boolean>

export const NO_TICKS: Ticks = new Map()

export function toggle(stored: readonly number[], ticks: Ticks, id: number): Ticks {
  const next = new Map(ticks)
  const isStored = stored.includes(id)
  const isTicked = !(ticks.get(id) ?? isStored)
  next.delete(id)
  if (isTicked !== isStored) next.set(id, isTicked)
  return next
}

/** The stored ones in their order, then the new ones. */
export function applyTicks(stored: readonly number[], ticks: Ticks): number[] {
  const added = [...ticks].filter(([id, isTicked]) => isTicked && !stored.includes(id)).map(([id]) => id)
  return [...stored.filter(id => ticks.get(id) !== false), ...added]
}
