// The cost of the components where hundreds of them are rendered, as on the page `/kit`.
import { resolve } from 'node:path'
import type { Page } from '@playwright/test'
import { build } from 'vite'
import { startLocalService } from '../../local-service/service'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import { scrollAndMeasure } from './scrolling'
import { type BenchContext, type Measurement, median } from './stage'

const home = resolve(import.meta.dirname, '../..')
const ROUNDS = 9

/**
 * Takes only the browser from the context. The kit is a build of its own, so a separate local
 * service is started for it and stopped at the end.
 */
export async function measureKit({ browser }: BenchContext): Promise<Measurement[]> {
  // The build has to finish before the service starts, which serves the pages from its folder.
  await build({ configFile: resolve(home, 'vite.config.ts'), mode: 'kit', logLevel: 'error' })
  const service = await startLocalService({ pages: resolve(home, 'dist/renderer-kit') })
  const context = await browser.newContext()
  try {
    const page = await context.newPage()
    await page.goto(`${service.webUrl}/kit/lists`)
    // The two timed measurements use a page without the render counter, so its own cost doesn't
    // distort them.
    const renderingMs = await timeFiftyRows(page)
    const scrolling = await scrollAndMeasure(
      page.getByRole('figure', { name: 'of 10,000 rows' }).first().locator('[data-scrolling-list]'),
    )
    // A second page is needed here, because the counter has to be installed before the page loads.
    const rendered = await countNeedlessRenders(await context.newPage(), `${service.webUrl}/kit`)
    return [
      {
        label: '50 rows with four icon buttons each',
        value: `${renderingMs.toFixed(0)} ms`,
        limit: '50 ms',
        isWithin: renderingMs <= 50,
      },
      {
        label: 'scrolling through 10,000 rows',
        value: `longest frame ${scrolling.longestFrame.toFixed(0)} ms, ${scrolling.maxRows} rows mounted`,
        limit: '32 ms, 40 rows',
        isWithin: scrolling.longestFrame <= 32 && scrolling.maxRows <= 40,
      },
      {
        label: 'a click and a key that change nothing',
        value: `render ${rendered.rendered} of ${rendered.mounted} components`,
        limit: 'none',
        isWithin: rendered.rendered === 0,
      },
    ]
  } finally {
    await context.close()
    // Stops the service started here. The one in the context belongs to the caller and isn't
    // touched.
    await service.stop()
  }
}

/** Returns the time from the click until the browser has laid out the rows. */
async function timeFiftyRows(page: Page): Promise<number> {
  const times: number[] = []
  for (let round = 0; round < ROUNDS; round++) {
    times.push(
      await page.getByRole('button', { name: 'Draw 50 rows' }).evaluate(async (button: HTMLElement) => {
        const started = performance.now()
        button.click()
        // React renders the changes of a click in a microtask.
        await Promise.resolve()
        // Reading a rectangle makes the browser compute the layout now, so its cost is included.
        // Painting is not.
        document.body.getBoundingClientRect()
        return performance.now() - started
      }),
    )
    // Each round clicks twice but times only the first click. The timed clicks therefore come
    // after 0, 2, 4 and finally 16 earlier ones, which puts a button that toggles back to its
    // start.
    await page.getByRole('button', { name: 'Draw 50 rows' }).click()
  }
  return median(times)
}

async function countNeedlessRenders(page: Page, address: string) {
  // An init script runs before the scripts of the page, so the counter is ready when React starts.
  await page.addInitScript(installRenderCounter)
  await page.goto(address)
  // The canvas of the PDF viewer appears last, because the PDF library is only loaded for it.
  await page.locator('canvas').waitFor()
  const heading = page.getByRole('heading', { name: 'ScrollingList' })
  // The first click isn't counted. It moves the pointer and the focus, which may rightly render
  // something. The repeated click inside the counted action then has nothing left to change.
  await heading.click()
  return countRenderedComponents(page, async () => {
    await heading.click()
    await page.keyboard.press('Shift')
    await page.keyboard.press('x')
  })
}
