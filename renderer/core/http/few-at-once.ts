/** Browsers open no more to one host. What waits in line there runs into its time limit, and counts as failed. */
const MOST_AT_ONCE = 6

/** For a change of many records that takes a request for each. Tells what came of each, in their order. */
export async function fewAtOnce<Item, Result>(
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
