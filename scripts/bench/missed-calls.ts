// The cost of a page of missed calls, each with its buttons and a choice of all colleagues.
import type { Page } from '@playwright/test'
import { openSignedIn } from '../../stage/signed-in-page'
import { type BenchContext, type Measurement, median } from './stage'

/** The speed of the machine varies, and the first rounds are slower, until the browser has compiled the scripts. */
const ROUNDS = 30
/** High enough for 50 rows, including those that are rendered outside the view. */
const VIEW = { width: 1280, height: 2_930 }
const LOADED_ROWS = 150

export async function measureMissedCalls({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext({ viewport: VIEW })
  try {
    const page = await openSignedIn(context, service, 'anna')
    await page.goto(`${service.webUrl}/missed-calls`)
    await page
      .getByRole('combobox', { name: /^Assigned to/ })
      .filter({ hasText: 'Núñez' })
      .first()
      .waitFor()
    const { times, rows } = await jumpThroughRows(page)
    const renderingMs = median(times)
    return [
      {
        label: `${rows} missed calls, assigned to one of 999 users`,
        value: `${renderingMs.toFixed(0)} ms`,
        limit: '50 ms',
        isWithin: renderingMs <= 50,
      },
    ]
  } finally {
    await context.close()
  }
}

/** Measures jumps to the top, which render all rows again, until the browser has laid them out. */
function jumpThroughRows(page: Page) {
  const list = page.getByRole('main').locator('[data-scrolling-list]')
  return list.evaluate(
    async (scroller, { rounds, loadedRows }) => {
      const times: number[] = []
      let last = 0
      while (last < loadedRows) {
        scroller.scrollTop = scroller.scrollHeight
        await new Promise(requestAnimationFrame)
        last = Number(scroller.querySelector('tbody tr:last-child')?.getAttribute('data-index'))
      }
      for (let round = 0; round < rounds; round++) {
        scroller.scrollTop = scroller.scrollHeight
        for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
        const started = performance.now()
        scroller.scrollTop = 0
        // The browser's own event follows in the next frame, and has no effect any more.
        scroller.dispatchEvent(new Event('scroll'))
        await Promise.resolve()
        document.body.getBoundingClientRect()
        times.push(performance.now() - started)
      }
      return { times, rows: scroller.querySelectorAll('[data-index]').length }
    },
    { rounds: ROUNDS, loadedRows: LOADED_ROWS },
  )
}
