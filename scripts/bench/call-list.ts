// The requests of a long list of calls when its window regains the focus, and while the user types.
import { openSignedIn } from '../../stage/signed-in-page'
import type { BenchContext, Measurement } from './stage'

const PAGES = 100
const SETTLING_MS = 2_000

export async function measureCallList({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    const page = await openSignedIn(context, service, 'anna')
    const countRequests = () => service.requests.filter(({ path }) => path === '/calls/').length
    const scroller = page.locator('[data-scrolling-list]')
    const before = countRequests()
    while (countRequests() - before < PAGES) {
      await scroller.evaluate(list => {
        list.scrollTop = list.scrollHeight
      })
      await page.waitForTimeout(20)
    }
    // Returns to the top, since another page would load at the end of the list.
    await scroller.evaluate(list => {
      list.scrollTop = 0
    })
    await page.waitForTimeout(SETTLING_MS)

    const countDuring = async (action: () => Promise<void>) => {
      const countBefore = countRequests()
      await action()
      await page.waitForTimeout(SETTLING_MS)
      return countRequests() - countBefore
    }
    const requestsAtFocus = await countDuring(() =>
      page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))),
    )
    const whileTyping = await countDuring(async () => {
      await page.getByRole('textbox', { name: 'Search calls' }).pressSequentially('haddad', { delay: 100 })
    })
    return [
      {
        label: `window with ${PAGES} pages of calls comes to the front`,
        value: `asks for ${requestsAtFocus} pages`,
        limit: '2',
        isWithin: requestsAtFocus > 0 && requestsAtFocus <= 2,
      },
      {
        label: 'a search of six letters',
        value: `asks ${whileTyping} times`,
        limit: '1',
        isWithin: whileTyping === 1,
      },
    ]
  } finally {
    await context.close()
  }
}
