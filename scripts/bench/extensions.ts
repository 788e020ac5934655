// The list of a PBX with 999 extensions: its requests and rendered components, and how many phones a mass edit changes
// at the same time.
import type { Page } from '@playwright/test'
import { signIn } from '../../stage/signed-in-page'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import type { BenchContext, Measurement } from './stage'

/**
 * Keeps the answers to changes back for a moment, so that requests sent side by side are open
 * together and can be counted.
 */
const SLOW_RESPONSE_MS = 100
/**
 * Five times the limit of 1000 ms for the first rows, so a list that waits for a delayed request
 * clearly misses it.
 */
const SLOW_OPTIONS_MS = 5_000
const LIST = 'GET /app/v1/extensions/'
/**
 * The question mark limits the match to the list with a query. An address that goes on with an id
 * after the slash doesn't count.
 */
const ADDRESS = '/app/v1/extensions/?'
const LAST_OPTIONS_PAGE = 'offset=750'

export async function measureExtensions({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    const page = await context.newPage()
    await page.addInitScript(installRenderCounter)
    // The listeners must be in place before the first navigation, because Playwright doesn't
    // report earlier requests to them.
    const { listRequests, getMaxOpen } = watchRequests(page)
    await page.goto(`${service.webUrl}/login?returnUrl=/admin/extensions`)
    await signIn(page, service, 'sula')
    // The first request on this route passes without delay and the later ones are slow, so the
    // lines can arrive while the choices of the filter are still on their way.
    const endDelay = service.faults.delay(SLOW_OPTIONS_MS, { route: LIST, skip: 1, times: Infinity })
    // Both waits begin before the click. If they began after it, a quick request or response could
    // be over before anyone listened.
    const listRequested = page.waitForRequest(request => request.url().includes(ADDRESS))
    const optionsLoaded = page.waitForResponse(response => response.url().includes(LAST_OPTIONS_PAGE))
    await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
    await listRequested
    // The clock starts once the list has been requested, so the time of the click and of the
    // selection is left out.
    const started = performance.now()
    const rows = page.getByRole('table', { name: 'Lines' }).locator('[data-index]')
    await rows.first().waitFor()
    const firstPage = performance.now() - started
    // The delay may end only after the first row was timed, or the choices could arrive early and
    // hide that the list waits for them.
    endDelay()
    // The filter loads its options in several requests, which must not count for the page that follows.
    await optionsLoaded

    // Empties the array in place, because the listener in watchRequests keeps adding to this same
    // array.
    listRequests.length = 0
    await page.getByLabel('Results per page:').selectOption('All')
    await page.getByText('Showing all 999 results').waitFor()
    await page.locator('[aria-busy]').waitFor({ state: 'detached' })
    const requestCount = listRequests.length
    // Counts the rows that exist in the document, not the 999 results. The limit of 40 holds only
    // if the list mounts a part of them.
    const mounted = await rows.count()
    const tick = rows.nth(3).getByRole('checkbox')
    // Another row is ticked first and the pointer already rests on the measured one. What the page
    // renders for a first selection or for hovering is therefore not counted.
    await rows.nth(5).getByRole('checkbox').check()
    await tick.hover()
    const { rendered } = await countRenderedComponents(page, () => tick.check())

    // Returns to 25 rows, because deactivateAll waits for a message about 25 lines.
    await page.getByLabel('Results per page:').selectOption('25')
    await page.getByText('Showing 1 to 25').waitFor()
    const maxOpen = await deactivateAll(page, service, getMaxOpen)
    return [
      {
        label: 'lines, while their filter waits for its choices',
        value: `show ${firstPage.toFixed(0)} ms after they were requested`,
        limit: '1000 ms',
        isWithin: firstPage <= 1000,
      },
      {
        label: 'all of them on one page',
        value: `${requestCount} requests, ${mounted} rows`,
        limit: '4 requests, 40 rows',
        isWithin: requestCount <= 4 && mounted <= 40,
      },
      {
        label: 'ticking one of them',
        value: `renders ${rendered} components`,
        limit: '15',
        isWithin: rendered <= 15,
      },
      {
        label: 'a change of all lines of a page',
        value: `${maxOpen} requests open at most`,
        limit: '6',
        isWithin: maxOpen <= 6,
      },
    ]
  } finally {
    await context.close()
  }
}

/**
 * Changes the lines of the current page through the Actions menu and its dialog, and returns the
 * peak that watchRequests has recorded. The page must show 25 lines, or the awaited message
 * doesn't appear.
 */
async function deactivateAll(
  page: Page,
  service: BenchContext['service'],
  getMaxOpen: () => number,
): Promise<number> {
  const endDelay = service.faults.delay(SLOW_RESPONSE_MS, {
    route: 'POST /app/v1/pbxes/{pbxId}/extension-lines/{id}/set-active-state/',
    times: Number.POSITIVE_INFINITY,
  })
  await page.getByRole('button', { name: 'Actions', exact: true }).first().click()
  await page.getByRole('menuitem', { name: 'Deactivate All' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Deactivate All' }).click()
  await page.getByText('25 lines set to').first().waitFor()
  endDelay()
  return getMaxOpen()
}

/** Records the requests for extensions, and the most changes that were in flight at the same time. */
function watchRequests(page: Page) {
  const listRequests: string[] = []
  // Playwright passes the same request object to the events for its start and its end, so the
  // object itself serves as the key.
  const open = new Set<unknown>()
  let maxOpen = 0
  page.on('request', request => {
    const address = request.url()
    if (address.includes(ADDRESS)) listRequests.push(address)
    // The check of the method leaves out a preflight request, which has the same address.
    if (!address.includes('/set-active-state/') || request.method() !== 'POST') return
    open.add(request)
    // If three changes are open, one ends and another starts, the sizes are 3, 2 and 3, and the
    // maximum stays 3.
    maxOpen = Math.max(maxOpen, open.size)
  })
  page.on('requestfinished', request => open.delete(request))
  // A failed request doesn't fire requestfinished. Without this line it would stay in the set and
  // raise later counts.
  page.on('requestfailed', request => open.delete(request))
  // The array is shared and can be read directly, but the number would be copied at this point, so
  // a function reads its current value.
  return { listRequests, getMaxOpen: () => maxOpen }
}
