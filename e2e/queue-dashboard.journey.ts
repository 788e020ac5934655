import type { Locator, Page } from '@playwright/test'
import { FeatureFlag } from '@/core/analytics/feature-flags'
import callQueues from '../local-service/records/call-queues'
import type { LocalService } from '../local-service/service'
import { openSignedIn } from '../stage/signed-in-page'
import { expect, getResponseStatuses, test } from './fixtures'

const CALLERS = '/app/v1/call-center-queues/members/'
const MINUTE_MS = 60_000

/** Opens the dashboard, and selects the only queue by keyboard. */
async function openQueue(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Reporting', exact: true }).click()
  await page.getByRole('button', { name: 'Queue Dashboard' }).click()
  await expect(page.getByRole('main')).toContainText('Select a queue from the list')
  await page.getByRole('combobox', { name: 'Select a call queue' }).press('Enter')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('tab', { name: /^Active Agents/ })).toBeVisible()
}

/** Advances the clock of the page until this element is visible, or hidden. */
async function runUntil(page: Page, element: Locator, isVisible = true): Promise<void> {
  await expect(async () => {
    await page.clock.runFor(1_000)
    await expect(element).toBeVisible({ visible: isVisible, timeout: 100 })
  }).toPass({ intervals: [50] })
}

const countPolls = (service: LocalService) => getResponseStatuses(service, CALLERS).length

test('a caller who has waited too long is highlighted before the next poll, and listed last once answered', async ({
  context,
  service,
}) => {
  service.analytics.turnOn(FeatureFlag.ReportingQueueMetrics)
  // The statistics need a feature flag. Public lists of ad blockers contain these addresses.
  await context.route(/\/assets\/analytics-|\/analytics-client-/, route => route.abort())
  const queue = service.get(callQueues)
  const jane = queue.join({ name: 'Jane Roe', secondsAgo: 10 })
  await context.clock.install()
  const page = await openSignedIn(context, service, 'anna')
  await openQueue(page)
  await page.getByRole('combobox', { name: 'Select refresh interval' }).click()
  await page.getByRole('option', { name: '60 sec.' }).click()
  await expect(page.getByRole('main').getByText('Answer Rate').locator('..')).toContainText(/\d+%/)

  const rows = page.getByRole('table', { name: 'Inbound Queue' }).locator('tbody tr')
  const highlightedRows = rows.filter({ has: page.locator('[data-late]') })
  await expect(rows).toContainText(['Jane Roe'])
  await expect(highlightedRows).toHaveCount(0)
  const polls = countPolls(service)
  await page.clock.fastForward(40_000)
  await expect(highlightedRows).toContainText('Jane Roe')
  expect(countPolls(service)).toBe(polls)

  // Three agents join the queue, and the first one answers the call.
  const inactive = page.getByRole('tab', { name: /^Inactive Agents/ })
  await inactive.press('Enter')
  await page.getByRole('button', { name: 'Change Status: Anna Peeters' }).focus()
  for (const count of [1, 2, 3]) {
    await page.keyboard.press('Enter')
    await page.getByRole('menuitem', { name: 'In Queue' }).press('Enter')
    await expect(page.getByRole('tab', { name: `Active Agents ${count}`, exact: true })).toBeVisible()
  }
  await expect(inactive).toBeFocused()
  await page.keyboard.press('ArrowLeft')
  queue.join({ name: 'John Doe' })
  queue.answer(jane)
  await page.clock.fastForward(MINUTE_MS)
  await expect(page.getByRole('row', { name: /Anna Peeters/ })).toContainText('On Call')
  await expect(rows).toContainText(['John Doe', 'Jane Roe'])
  await expect(rows.last()).toContainText('Answered')

  // A hidden page doesn't poll.
  const setVisibility = (state: DocumentVisibilityState) =>
    page.evaluate(state => {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
      Object.defineProperty(document, 'hidden', { value: state === 'hidden', configurable: true })
      document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
    }, state)
  await setVisibility('hidden')
  const previousPolls = countPolls(service)
  await page.clock.runFor(3 * MINUTE_MS)
  expect(countPolls(service)).toBe(previousPolls)

  // The gateway and the main service both reject the old token, and one refresh serves both.
  service.accounts.expireAccessToken('anna')
  const requestCount = service.requests.length
  await setVisibility('visible')
  for (const end of [CALLERS, '/agent-statuses']) {
    const getRequests = () => service.requests.slice(requestCount).filter(({ path }) => path.endsWith(end))
    await expect
      .poll(() => getRequests().map(({ status }) => status))
      .toEqual(expect.arrayContaining([401, 200]))
  }
  expect(service.requests.filter(({ path }) => path.includes('refresh'))).toHaveLength(1)
  await page.clock.fastForward(MINUTE_MS)
  await expect.poll(() => getResponseStatuses(service, CALLERS).at(-1)).toBe(200)
})

test('the dashboard polls for as long as the service fails, and counts down to the next request', async ({
  context,
  service,
}) => {
  service.get(callQueues).join({ name: 'Jane Roe' })
  await context.clock.install()
  const page = await openSignedIn(context, service, 'anna')
  await openQueue(page)
  const jane = page.getByRole('cell', { name: 'Jane Roe' })
  const notice = page.getByRole('alert').filter({ hasText: 'Server error occurred' })
  const route = 'GET /app/v1/call-center-queues/members/'

  const endOutage = service.faults.respondWith(503, { route, times: Infinity })
  await runUntil(page, notice)
  for (let minute = 0; minute < 3; minute++) {
    const polls = countPolls(service)
    await runUntil(page, page.getByText(/^Retrying in \d+ second/))
    await expect(jane).toBeVisible()
    await runUntil(page, page.getByRole('button', { name: 'Retrying...' }))
    await expect.poll(() => countPolls(service)).toBeGreaterThan(polls)
  }

  // A longer interval leaves the test time to press the button.
  await page.getByRole('combobox', { name: 'Select refresh interval' }).click()
  await page.getByRole('option', { name: '60 sec.' }).click()
  await runUntil(page, page.getByText(/^Retrying in [45]\d seconds/))
  endOutage()
  await page.getByRole('button', { name: 'Retry Now' }).press('Enter')
  await expect(notice).toBeHidden()
  await expect(page.getByRole('main')).toBeFocused()

  await context.setOffline(true)
  await page.clock.fastForward(MINUTE_MS)
  await runUntil(page, page.getByRole('alert').filter({ hasText: 'Unable to connect' }))
  await context.setOffline(false)
  await expect(page.getByRole('alert')).toBeHidden()
})
