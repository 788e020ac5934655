// Replaces local and session storage by objects in memory if the browser blocks site data, because each access would
// throw an error. `main.tsx` imports this file first: many modules read the storage as soon as they load.

/** Behaves like the storage of the browser, but only until the page is reloaded. */
class MemoryStorage {
  readonly #entries = new Map<string, string>()

  get length(): number {
    return this.#entries.size
  }

  key(index: number): string | null {
    return [...this.#entries.keys()][index] ?? null
  }

  getItem(key: string): string | null {
    return this.#entries.get(key) ?? null
  }

  setItem(key: string, value: string): void {
    this.#entries.set(key, String(value))
  }

  removeItem(key: string): void {
    this.#entries.delete(key)
  }

  clear(): void {
    this.#entries.clear()
  }
}

/** Stands in for a channel to other tabs, and reaches none. */
class SilentChannel {
  postMessage(): void {}
  close(): void {}
}

/** Whether the browser blocks site data. Web Locks and IndexedDB are blocked too. */
export const isStorageBlocked = !canReadStorage()

if (isStorageBlocked) {
  for (const name of ['localStorage', 'sessionStorage']) {
    Object.defineProperty(window, name, { value: new MemoryStorage() })
  }
  if (!canOpenChannel()) Object.defineProperty(window, 'BroadcastChannel', { value: SilentChannel })
}

function canReadStorage(): boolean {
  try {
    return localStorage.length >= 0 && sessionStorage.length >= 0
  } catch {
    return false
  }
}

/** Returns false in Firefox, which also blocks messages to other tabs. */
function canOpenChannel(): boolean {
  try {
    new BroadcastChannel('probe').close()
    return true
  } catch {
    return false
  }
}
