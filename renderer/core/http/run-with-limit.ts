/** Browsers open at most six connections to a host. Further requests would wait in the browser's queue and time out. */
const MAX_CONCURRENCY = 6

/** Runs a task for each item with limited concurrency. Returns what `Promise.allSettled` would return. */
export async function runWithConcurrencyLimit<Item, Result>(
  items: readonly Item[],
  runTask: (item: Item) => Promise<Result>,
  maxConcurrency = MAX_CONCURRENCY,
): Promise<PromiseSettledResult<Result>[]> {
  const results: PromiseSettledResult<Result>[] = []
  const remaining = [...items.entries()].reverse()
  const runRemainingTasks = async () => {
    for (let next = remaining.pop(); next; next = remaining.pop()) {
      const [index, item] = next
      results[index] = await runTask(item).then(
        value => ({ status: 'fulfilled', value }),
        reason => ({ status: 'rejected', reason }),
      )
    }
  }
  await Promise.all(Array.from({ length: maxConcurrency }, runRemainingTasks))
  return results
}
