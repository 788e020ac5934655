import type { Page } from '@playwright/test'

/** Returns the share of a core that the main thread of the page uses in the next seconds. */
export async function measureMainThreadLoad(page: Page, seconds: number): Promise<number> {
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const readBusySeconds = async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN
  }
  // Garbage from before would otherwise be collected during the measurement.
  await session.send('HeapProfiler.collectGarbage')
  const before = await readBusySeconds()
  await page.waitForTimeout(seconds * 1_000)
  return ((await readBusySeconds()) - before) / seconds
}
