// Timers that are not delayed in hidden pages: a worker waits, and the page only runs the callbacks. Without a worker,
// they are ordinary timers.

export interface TimerHandle {
  id: number
}

interface PendingTimer {
  callback: () => void
  dueAtMs: number
}

export class OffThreadTimer {
  /** `undefined` until it is needed, null if it can't be started. */
  #worker: Worker | null | undefined
  #nextId = 1
  readonly #pending = new Map<number, PendingTimer>()
  readonly #fallbacks = new Map<number, ReturnType<typeof setTimeout>>()

  set(callback: () => void, delayMs: number): TimerHandle {
    const id = this.#nextId++
    const worker = this.#startWorker()
    if (worker) {
      this.#pending.set(id, { callback, dueAtMs: Date.now() + delayMs })
      worker.postMessage({ id, delayMs })
    } else this.#setOnPage(id, callback, delayMs)
    return { id }
  }

  clear(handle: TimerHandle | undefined): void {
    if (!handle) return
    this.#pending.delete(handle.id)
    clearTimeout(this.#fallbacks.get(handle.id))
    this.#fallbacks.delete(handle.id)
  }

  usesWorker(): boolean {
    return this.#startWorker() !== null
  }

  #startWorker(): Worker | null {
    if (this.#worker !== undefined) return this.#worker
    try {
      const worker = new Worker(new URL('./timer-worker.ts', import.meta.url), { type: 'module' })
      worker.onmessage = ({ data }: MessageEvent<number>) => {
        const timer = this.#pending.get(data)
        this.#pending.delete(data)
        timer?.callback()
      }
      worker.onerror = () => this.#moveToPage(worker)
      this.#worker = worker
    } catch {
      this.#worker = null
    }
    return this.#worker
  }

  /** Continues all pending timers on the page after the worker has failed. */
  #moveToPage(worker: Worker): void {
    worker.terminate()
    this.#worker = null
    for (const [id, { callback, dueAtMs }] of this.#pending) {
      this.#setOnPage(id, callback, Math.max(0, dueAtMs - Date.now()))
    }
    this.#pending.clear()
  }

  #setOnPage(id: number, callback: () => void, delayMs: number): void {
    const run = () => {
      this.#fallbacks.delete(id)
      callback()
    }
    this.#fallbacks.set(id, setTimeout(run, delayMs))
  }
}
