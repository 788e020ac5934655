// How soon a new user can use a page, and what it loads for that. An empty page is loaded alternately with it, because
// the speed of the machine varies.
import { gzipSync } from 'node:zlib'
import type { Page } from '@playwright/test'
import { type BenchContext, median } from './stage'

const ROUNDS = 25

interface ColdStart {
  time: number
  /** The loading time, as a multiple of that of the empty page. */
  ratio: number
  /** The compressed size of the scripts that the first paint needs. */
  kilobytes: number
}

/** Measures how soon the page contains an element that matches `selector`. */
export async function measurePageColdStart(
  bench: BenchContext,
  path: string,
  selector: string,
): Promise<ColdStart> {
  const times: number[] = []
  const emptyTimes: number[] = []
  let bytes = 0
  /** Opens the page in a new context, whose cache is empty. */
  const start = async (url: string, expectedSelector: string) => {
    const context = await bench.browser.newContext()
    const page = await context.newPage()
    const startedAt = performance.now()
    await page.goto(url, { waitUntil: 'commit' })
    // Looks in every frame. `locator.waitFor` pauses for up to 100 ms, which is as long as the empty page takes.
    await page.waitForFunction(expected => document.querySelector(expected), expectedSelector)
    const time = performance.now() - startedAt
    bytes = await measureScriptSize(page)
    await context.close()
    return time
  }
  for (let round = 0; round < ROUNDS; round++) {
    emptyTimes.push(await start(bench.emptyPage, 'h1'))
    times.push(await start(bench.service.webUrl + path, selector))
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
