// How soon a new user can use a page, and what it loads for that. An empty page is loaded alternately with it, because
// the speed of the machine varies.
import { gzipSync } from 'node:zlib'
import type { Page } from '@playwright/test'
import { type BenchContext, median } from './stage'

const ROUNDS = 9

interface ColdStart {
  time: number
  /** The loading time, as a multiple of that of the empty page. */
  ratio: number
  /** The compressed size of the scripts that the first paint needs. */
  kilobytes: number
}

export async function measurePageColdStart(
  bench: BenchContext,
  path: string,
  isUsable: (page: Page) => Promise<unknown>,
): Promise<ColdStart> {
  const times: number[] = []
  const emptyTimes: number[] = []
  let bytes = 0
  /** Opens the page in a new context, whose cache is empty. */
  const start = async (url: string, waitUntilUsable: typeof isUsable) => {
    const context = await bench.browser.newContext()
    const page = await context.newPage()
    const startedAt = performance.now()
    await page.goto(url, { waitUntil: 'commit' })
    await waitUntilUsable(page)
    const time = performance.now() - startedAt
    bytes = await measureScriptSize(page)
    await context.close()
    return time
  }
  for (let round = 0; round < ROUNDS; round++) {
    emptyTimes.push(await start(bench.emptyPage, page => page.getByRole('heading').waitFor()))
    times.push(await start(bench.service.webUrl + path, isUsable))
  }
  const time = median(times)
  return { time, ratio: time / median(emptyTimes), kilobytes: bytes / 1000 }
}

/** Returns the size of the scripts before the first paint. Prefetched scripts follow later, and don't count. */
async function measureScriptSize(page: Page): Promise<number> {
  await page.waitForFunction(() => performance.getEntriesByName('first-contentful-paint').length > 0)
  const sources = await page.evaluate(() => {
    const firstPaint = performance.getEntriesByName('first-contentful-paint')[0]?.startTime ?? 0
    return performance
      .getEntriesByType('resource')
      .filter(entry => entry.name.endsWith('.js') && entry.startTime < firstPaint)
      .map(entry => entry.name)
  })
  const sizes = await Promise.all(
    sources.map(async source => gzipSync(await (await page.request.get(source)).body()).length),
  )
  return sizes.reduce((total, size) => total + size, 0)
}
