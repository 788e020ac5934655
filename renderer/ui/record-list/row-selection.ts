// The ticked rows of a list, also those that other pages of it hold. Whoever reads one row of it is drawn for that alone.
import { useState, useSyncExternalStore } from 'react'

type Id = number | string

export class RowSelection<Entry extends { id: Id }> {
  /** As they were when they were ticked. */
  entries: readonly Entry[] = []
  private ids: ReadonlySet<Id> = new Set()
  private readonly watchers = new Set<() => void>()

  has(id: Id): boolean {
    return this.ids.has(id)
  }

  tick(entry: Entry, isTicked: boolean): void {
    const others = this.entries.filter(({ id }) => id !== entry.id)
    this.replace(isTicked ? [...others, entry] : others)
  }

  /** Of the others none stays ticked. */
  keep(isKept: (entry: Entry) => boolean): void {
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

/** Lives as long as the list that it belongs to. */
export function useRowSelection<Entry extends { id: Id }>(): RowSelection<Entry> {
  const [selection] = useState(() => new RowSelection<Entry>())
  return selection
}

export function useTickedRows<Entry extends { id: Id }>(selection: RowSelection<Entry>): readonly Entry[] {
  return useSyncExternalStore(selection.watch, () => selection.entries)
}

export function useIsTicked<Entry extends { id: Id }>(selection: RowSelection<Entry>, id: Id): boolean {
  return useSyncExternalStore(selection.watch, () => selection.has(id))
}
