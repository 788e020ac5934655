/** What is told of one change comes in several frames. */
const TOGETHER_MS = 20
const QUIET_MS = 250
const LONGEST_WAIT_MS = 2_000

/**
 * For news of which many may come at once, each of which would have something asked for anew. The first is acted on
 * at once; those that follow wait until it has been quiet for a moment, and then go together, each once.
 */
export function inBursts<Item>(act: (items: Item[]) => Promise<unknown>): (item: Item) => void {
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
