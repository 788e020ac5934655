/** A single change can cause several events. Those within this time are handled together. */
const BATCH_MS = 20
const PAUSE_MS = 250
const MAX_PAUSE_MS = 2_000

/**
 * Returns a function that collects items and passes them to `handleItems` in batches, without duplicates. Used for
 * events that cause a refetch, of which many can arrive at once. The first batch is handled immediately, the next one
 * after a pause. It doesn't wait for the earlier one, whose requests may get no response.
 */
export function createBatchedCallback<Item>(handleItems: (items: Item[]) => void): (item: Item) => void {
  const pendingItems = new Set<Item>()
  let isProcessing = false
  let lastItemAt = Number.NEGATIVE_INFINITY

  async function processBatches(): Promise<void> {
    isProcessing = true
    await pause(BATCH_MS)
    while (pendingItems.size > 0) {
      const items = [...pendingItems]
      pendingItems.clear()
      const startedAt = performance.now()
      handleItems(items)
      do await pause(PAUSE_MS)
      while (performance.now() - lastItemAt < PAUSE_MS && performance.now() - startedAt < MAX_PAUSE_MS)
    }
    isProcessing = false
  }

  return item => {
    pendingItems.add(item)
    lastItemAt = performance.now()
    if (!isProcessing) void processBatches()
  }
}

const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds))
