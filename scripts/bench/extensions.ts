// The list of a PBX with 999 extensions: its requests and rendered components, and how many phones a mass edit changes
// at the same time.
import type { Page } from '@playwright/test'
import { signIn } from '../../stage/signed-in-page'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import type { BenchContext, Measurement } from './stage'

const SLOW_ANSWER_MS = 100
const SLOW_CHOICES_MS = 5_000
const LIST = 'GET /app/v1/extensions/'
const ADDRESS = '/app/v1/extensions/?'
const LAST_OF_CHOICES = 'offset=750'

export async function measureExtensions({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    const page = await context.newPage()
    await page.addInitScript(installRenderCounter)
    const { asked, getMostOpen } = followRequests(page)
    await page.goto(`${service.webUrl}/login?returnUrl=/admin/extensions`)
    await signIn(page, service, 'sula')
    const endDelay = service.faults.delay(SLOW_CHOICES_MS, { route: LIST, skip: 1, times: Infinity })
    const isAsked = page.waitForRequest(request => request.url().includes(ADDRESS))
    const hasChoices = page.waitForResponse(response => response.url().includes(LAST_OF_CHOICES))
    await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
    await isAsked
    const started = performance.now()
    const rows = page.getByRole('table', { name: 'Lines' }).locator('[data-index]')
    await rows.first().waitFor()
    const firstPage = performance.now() - started
    endDelay()
    // The filter loads its options in several requests, which must not count for the page that follows.
    await hasChoices

    asked.length = 0
    await page.getByLabel('Results per page:').selectOption('All')
    await page.getByText('Showing all 999 results').waitFor()
    await page.locator('[aria-busy]').waitFor({ state: 'detached' })
    const forAll = asked.length
    const mounted = await rows.count()
    const tick = rows.nth(3).getByRole('checkbox')
    await rows.nth(5).getByRole('checkbox').check()
    await tick.hover()
    const { drawn } = await countRenderedComponents(page, () => tick.check())

    await page.getByLabel('Results per page:').selectOption('25')
    await page.getByText('Showing 1 to 25').waitFor()
    const mostOpen = await deactivateAll(page, service, getMostOpen)
    return [
      {
        what: 'lines, while their filter waits for its choices',
        value: `show ${firstPage.toFixed(0)} ms after they were asked for`,
        limit: '1000 ms',
        isWithin: firstPage <= 1000,
      },
      {
        what: 'all of them on one page',
        value: `${forAll} requests, ${mounted} rows`,
        limit: '4 requests, 40 rows',
        isWithin: forAll <= 4 && mounted <= 40,
      },
      {
        what: 'ticking one of them',
        value: `draws ${drawn} components`,
        limit: '15',
        isWithin: drawn <= 15,
      },
      {
        what: 'a change of all lines of a page',
        value: `${mostOpen} requests open at most`,
        limit: '6',
        isWithin: mostOpen <= 6,
      },
    ]
  } finally {
    await context.close()
  }
}

async function deactivateAll(
  page: Page,
  service: BenchContext['service'],
  getMostOpen: () => number,
): Promise<number> {
  const endDelay = service.faults.delay(SLOW_ANSWER_MS, {
    route: 'POST /app/v1/pbxes/{pbxId}/extension-lines/{id}/set-active-state/',
    times: Number.POSITIVE_INFINITY,
  })
  await page.getByRole('button', { name: 'Actions', exact: true }).first().click()
  await page.getByRole('menuitem', { name: 'Deactivate All' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Deactivate All' }).click()
  await page.getByText('25 lines set to').first().waitFor()
  endDelay()
  return getMostOpen()
}

/** Records the requests for extensions, and the most changes that were in flight at the same time. */
function followRequests(page: Page) {
  const asked: string[] = []
  const open = new Set<unknown>()
  let mostOpen = 0
  page.on('request', request => {
    const address = request.url()
    if (address.includes(ADDRESS)) asked.push(address)
    if (!address.includes('/set-active-state/') || request.method() !== 'POST') return
    open.add(request)
    mostOpen = Math.max(mostOpen, open.size)
  })
  page.on('requestfinished', request => open.delete(request))
  page.on('requestfailed', request => open.delete(request))
  return { asked, getMostOpen: () => mostOpen }
}
