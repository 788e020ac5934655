/** A single change can cause several events. Those within this time are handled together. */
const TOGETHER_MS = 20
const QUIET_MS = 250
const LONGEST_WAIT_MS = 2_000

/**
 * Returns a function that collects items and passes them to `act` in batches, without duplicates. Used for events that
 * cause a refetch, of which many can arrive at once. The first one is handled immediately, the others after a pause.
 */
export function createBatchedCallback<Item>(act: (items: Item[]) => Promise<unknown>): (item: Item) => void {
  const waiting = new Set<Item>()
  let isActing = false
  let lastAt = 0

  async function work(): Promise<void> {
    isActing = true
    await pause(TOGETHER_MS)
    while (waiting.size > 0) {
      const items = [...waiting]
      waiting.clear()
      const startedAt = Date.now()
      await act(items).catch(() => {})
      do await pause(QUIET_MS)
      while (Date.now() - lastAt < QUIET_MS && Date.now() - startedAt < LONGEST_WAIT_MS)
    }
    isActing = false
  }

  return item => {
    waiting.add(item)
    lastAt = Date.now()
    if (!isActing) void work()
  }
}

const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds))
