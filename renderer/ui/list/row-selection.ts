// The selected rows of a list, including those on its other pages. A component that reads the state of a single row
// only renders again if that row changes.
import { useState, useSyncExternalStore } from 'react'

type Id = number | string

export class RowSelectionStore<Entry extends { id: Id }> {
  /** The selected records, with the values that they had when the user selected them. */
  entries: readonly Entry[] = []
  private ids: ReadonlySet<Id> = new Set()
  private readonly listeners = new Set<() => void>()

  has(id: Id): boolean {
    return this.ids.has(id)
  }

  toggle(entry: Entry, isSelected: boolean): void {
    const others = this.entries.filter(({ id }) => id !== entry.id)
    this.replace(isSelected ? [...others, entry] : others)
  }

  /** Removes all records from the selection for which `predicate` returns `false`. */
  retain(predicate: (entry: Entry) => boolean): void {
    const remaining = this.entries.filter(predicate)
    if (remaining.length < this.entries.length) this.replace(remaining)
  }

  replace(entries: readonly Entry[]): void {
    this.entries = entries
    this.ids = new Set(entries.map(({ id }) => id))
    for (const listener of this.listeners) listener()
  }

  readonly watch = (listener: () => void): (() => void) => {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }
}

/** Creates the selection of a list, which exists until the component unmounts. */
export function useRowSelection<Entry extends { id: Id }>(): RowSelectionStore<Entry> {
  const [selection] = useState(() => new RowSelectionStore<Entry>())
  return selection
}

/** Returns the selected records of a selection that `useRowSelection` has created. */
export function useSelectedRows<Entry extends { id: Id }>(
  selection: RowSelectionStore<Entry>,
): readonly Entry[] {
  return useSyncExternalStore(selection.watch, () => selection.entries)
}

export function useIsRowSelected<Entry extends { id: Id }>(
  selection: RowSelectionStore<Entry>,
  id: Id,
): boolean {
  return useSyncExternalStore(selection.watch, () => selection.has(id))
}
