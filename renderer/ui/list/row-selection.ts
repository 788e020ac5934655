// The selected rows of a list, including those on its other pages. A component that reads the state of a single row
// only renders again if that row changes.
import { useState, useSyncExternalStore } from 'react'

type Id = number | string

export class RowSelection<Entry extends { id: Id }> {
  /** The selected records, with the values that they had when the user selected them. */
  entries: readonly Entry[] = []
  private ids: ReadonlySet<Id> = new Set()
  private readonly watchers = new Set<() => void>()

  has(id: Id): boolean {
    return this.ids.has(id)
  }

  toggle(entry: Entry, isTicked: boolean): void {
    const others = this.entries.filter(({ id }) => id !== entry.id)
    this.replace(isTicked ? [...others, entry] : others)
  }

  /** Removes all records from the selection for which `isKept` returns `false`. */
  retain(isKept: (entry: Entry) => boolean): void {
    const kept = this.entries.filter(isKept)
    if (kept.length < this.entries.length) this.replace(kept)
  }

  replace(entries: readonly Entry[]): void {
    this.entries = entries
    this.ids = new Set(entries.map(({ id }) => id))
    for (const watcher of this.watchers) watcher()
  }

  readonly watch = (watcher: () => void): (() => void) => {
    this.watchers.add(watcher)
    return () => this.watchers.delete(watcher)
  }
}

/** Creates the selection of a list, which exists until the component unmounts. */
export function useRowSelection<Entry extends { id: Id }>(): RowSelection<Entry> {
  const [selection] = useState(() => new RowSelection<Entry>())
  return selection
}

export function useSelectedRows<Entry extends { id: Id }>(selection: RowSelection<Entry>): readonly Entry[] {
  return useSyncExternalStore(selection.watch, () => selection.entries)
}

export function useIsRowSelected<Entry extends { id: Id }>(selection: RowSelection<Entry>, id: Id): boolean {
  return useSyncExternalStore(selection.watch, () => selection.has(id))
}
