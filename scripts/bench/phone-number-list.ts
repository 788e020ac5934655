// All 3,200 phone numbers of a PBX on one page: their requests, and how smoothly they scroll.
import { signIn } from '../../stage/signed-in-page'
import { scrollAndMeasure } from './scrolling'
import type { BenchContext, Measurement } from './stage'

const MAX_ROWS = 40
const MAX_FRAME_MS = 32
const MAX_REQUESTS = 3

export async function measurePhoneNumberList({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    // This setting is stored for a user who has chosen it on a smaller PBX.
    await context.addInitScript(() => localStorage.setItem('phoneNumbers.pageSize', 'All'))
    const page = await context.newPage()
    let requests = 0
    page.on('request', request => {
      if (request.url().includes('/app/v1/phone-numbers/?')) requests++
    })
    await page.goto(`${service.webUrl}/login?returnUrl=/admin/phone-numbers`)
    await signIn(page, service, 'sula')
    await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
    const list = page.locator('[data-scrolling-list]', {
      has: page.getByRole('table', { name: 'Phone Numbers' }),
    })
    await list.locator('[data-index]').first().waitFor()
    const { longestFrame, maxRows } = await scrollAndMeasure(list)
    return [
      {
        label: 'all 3,200 phone numbers on one page',
        value: `${requests} requests, at most ${maxRows} rows mounted`,
        limit: `${MAX_REQUESTS} requests, ${MAX_ROWS} rows`,
        isWithin: requests <= MAX_REQUESTS && maxRows <= MAX_ROWS,
      },
      {
        label: 'scrolling through them',
        value: `longest frame ${longestFrame.toFixed(0)} ms`,
        limit: `${MAX_FRAME_MS} ms`,
        isWithin: longestFrame <= MAX_FRAME_MS,
      },
    ]
  } finally {
    await context.close()
  }
}
