// The first thing that anybody sees: how soon the sign-in page takes a name, and what it loads for that.
import { gzipSync } from 'node:zlib'
import type { Page } from '@playwright/test'
import { type Figure, median, type Stage } from './stage'

const ROUNDS = 9

export async function measureSignIn(stage: Stage): Promise<Figure[]> {
  const signIn: number[] = []
  const empty: number[] = []
  let scriptBytes = 0
  for (let round = 0; round < ROUNDS; round++) {
    empty.push(await timeColdStart(stage, stage.emptyPage, page => page.getByRole('heading').waitFor()))
    signIn.push(
      await timeColdStart(stage, `${stage.service.webUrl}/login`, async page => {
        await page.locator('#username-input').fill('a')
        if (round === 0) scriptBytes = await weighScripts(page)
      }),
    )
  }
  const time = median(signIn)
  const ratio = time / median(empty)
  const kilobytes = scriptBytes / 1000
  return [
    {
      what: 'sign-in page usable, cold start',
      value: `${time.toFixed(0)} ms, ${ratio.toFixed(2)} × the empty page`,
      limit: '1500 ms, 2 ×',
      isWithin: time <= 1500 && ratio <= 2,
    },
    {
      what: 'script before sign-in, gzip',
      value: `${kilobytes.toFixed(0)} kB`,
      limit: '250 kB',
      isWithin: kilobytes <= 250,
    },
  ]
}

/** A new context has an empty cache: the start is cold each time. */
async function timeColdStart(stage: Stage, url: string, isUsable: (page: Page) => Promise<unknown>) {
  const context = await stage.browser.newContext()
  try {
    const page = await context.newPage()
    const started = performance.now()
    await page.goto(url, { waitUntil: 'commit' })
    await isUsable(page)
    return performance.now() - started
  } finally {
    await context.close()
  }
}

async function weighScripts(page: Page): Promise<number> {
  const sources = await page.evaluate(() =>
    performance
      .getEntriesByType('resource')
      .map(entry => entry.name)
      .filter(name => name.endsWith('.js')),
  )
  const sizes = await Promise.all(
    sources.map(async source => gzipSync(await (await page.request.get(source)).body()).length),
  )
  return sizes.reduce((total, size) => total + size, 0)
}
