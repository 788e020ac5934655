// Loading one more page of contacts into a list with thousands of them, sorted and grouped.
import { openSignedIn } from '../../stage/signed-in-page'
import { type BenchContext, type Measurement, median } from './stage'

const LOADED_PAGES = 80
const MEASURED_PAGES = 10
const SETTLING_MS = 2_000

export async function measureContacts({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    const page = await openSignedIn(context, service, 'anna')
    const before = service.requests.length
    await page.goto(`${service.webUrl}/contacts`)
    const list = page.getByRole('main').locator('[data-scrolling-list]')
    await list.waitFor()
    const countPages = () => service.requests.slice(before).filter(({ path }) => path === '/contacts/').length
    while (countPages() < LOADED_PAGES) {
      await list.evaluate(scroller => {
        scroller.scrollTop = scroller.scrollHeight
      })
      await page.waitForTimeout(20)
    }
    await list.evaluate(scroller => {
      scroller.scrollTop = 0
    })
    await page.waitForTimeout(SETTLING_MS)
    const longest = await list.evaluate(measurePageLoads, MEASURED_PAGES)
    const frame = median(longest)
    return [
      {
        label: `one more page among ${countPages() * 100} contacts`,
        value: `longest frame ${frame.toFixed(0)} ms`,
        limit: '32 ms',
        isWithin: frame <= 32,
      },
    ]
  } finally {
    await context.close()
  }
}

/** Returns the longest frame for each page that loads while the end of the list is visible. */
async function measurePageLoads(scroller: Element, pages: number): Promise<number[]> {
  const longest: number[] = []
  let longestOfPage = 0
  let { scrollHeight } = scroller
  let last = await new Promise(requestAnimationFrame)
  while (longest.length < pages) {
    scroller.scrollTop = scroller.scrollHeight
    const now = await new Promise(requestAnimationFrame)
    longestOfPage = Math.max(longestOfPage, now - last)
    last = now
    // Measuring rows also changes the height, but by less than a page.
    if (scroller.scrollHeight - scrollHeight > 2_000) {
      longest.push(longestOfPage)
      longestOfPage = 0
      scrollHeight = scroller.scrollHeight
    }
  }
  return longest
}
