/** Browsers open at most six connections to a host. Further requests would wait in the browser's queue and time out. */
const MOST_AT_ONCE = 6

/** Runs a task for each item with limited concurrency. Returns the results in the order of the items. */
export async function runWithConcurrencyLimit<Item, Result>(
  items: readonly Item[],
  work: (item: Item) => Promise<Result>,
  most = MOST_AT_ONCE,
): Promise<PromiseSettledResult<Result>[]> {
  const results: PromiseSettledResult<Result>[] = []
  const waiting = [...items.entries()].reverse()
  const takeOn = async () => {
    for (let next = waiting.pop(); next; next = waiting.pop()) {
      const [index, item] = next
      results[index] = await work(item).then(
        value => ({ status: 'fulfilled', value }),
        reason => ({ status: 'rejected', reason }),
      )
    }
  }
  await Promise.all(Array.from({ length: most }, takeOn))
  return results
}
