import type { Page } from '@playwright/test'

/** The part of a core that the page's main thread takes in the next seconds. */
export async function measureBusyShare(page: Page, seconds: number): Promise<number> {
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const readBusySeconds = async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN
  }
  // What was done before is cleared away at some time or other.
  await session.send('HeapProfiler.collectGarbage')
  const before = await readBusySeconds()
  await page.waitForTimeout(seconds * 1_000)
  return ((await readBusySeconds()) - before) / seconds
}
