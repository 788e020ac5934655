import type { Page } from '@playwright/test'
import agentStatusChanges from '../local-service/records/agent-status-changes'
import callQueues from '../local-service/records/call-queues'
import { DENTAL_PBX_ID } from '../local-service/seed'
import { openSignedIn, signIn } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './fixtures'

async function openScreen(page: Page, name: string): Promise<void> {
  const screen = page.getByRole('navigation').getByRole('button', { name, exact: true })
  if (!(await screen.isVisible())) await page.getByRole('button', { name: 'Reporting', exact: true }).click()
  await screen.click()
}

test('a supervisor changes the status of an agent, and the event log shows it', async ({
  context,
  service,
}) => {
  const page = await openSignedIn(context, service, 'anna')
  await openScreen(page, 'Agent Status')
  const jose = page.getByRole('table', { name: 'Agent Status' }).getByRole('row', { name: /José Núñez/ })
  await expect(jose).toContainText('Offline')
  const selectStatus = async (status: string) => {
    await jose.getByRole('button', { name: 'Change Status: José Núñez' }).press('Enter')
    await page.keyboard.type(status)
    await page.keyboard.press('Enter')
  }
  await selectStatus('In Queue')
  await expect(jose).toContainText('In Queue')
  await selectStatus('Lunch')
  await expect(page.getByRole('status').filter({ hasText: 'Agent status updated' })).toBeVisible()
  await expect(jose).toContainText('Away')

  service.faults.respondWith(404, { route: 'PUT /app/v1/extensions/{id}/call-queues/log-in/' })
  await selectStatus('In Queue')
  const errorDialog = page.getByRole('alertdialog').or(page.getByRole('dialog'))
  await expect(errorDialog).toContainText('added to a Call Queue')
  await errorDialog.getByRole('button', { name: 'OK' }).press('Enter')
  await expect(jose).toContainText('Away')

  await openScreen(page, 'Event Log')
  const entries = page.getByRole('table', { name: 'Event Log' }).locator('tbody tr')
  await expect(entries.first()).toContainText(/José Núñez.*Lunch.*No.*Anna Peeters/)
  await expect(entries.nth(1)).toContainText(/José Núñez.*Yes.*Anna Peeters/)
})

test('the event log loads more entries on scrolling, waits after a failure, and can be filtered by agent', async ({
  context,
  service,
}) => {
  const page = await openSignedIn(context, service, 'anna')
  const route = 'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/event-logs'
  await openScreen(page, 'Event Log')
  const table = page.getByRole('table', { name: 'Event Log' })
  const entries = table.locator('tbody tr')
  await expect(entries.first()).toBeVisible()
  await expect(table).toHaveAttribute('aria-rowcount', '51')

  const endOutage = service.faults.respondWith(500, { route, times: Infinity })
  const scrollTo = (top: number) =>
    page.locator('[data-scrolling-list]').evaluate((list, top) => list.scrollTo(0, top), top)
  const scrollDown = () => scrollTo(1e6)
  await scrollDown()
  const retryButton = page.getByRole('button', { name: 'Try again' })
  await expect(retryButton).toBeVisible()
  await scrollTo(0)
  await expect(entries.first()).toHaveAttribute('aria-rowindex', '2')
  await scrollDown()
  await expect(entries.last()).toHaveAttribute('aria-rowindex', '51')
  endOutage()
  await retryButton.press('Enter')
  await expect(table).toHaveAttribute('aria-rowcount', '100')
  await scrollDown()
  await expect(table).toHaveAttribute('aria-rowcount', '121')
  const logRequests = service.requests.filter(({ path }) => path.endsWith('/event-logs'))
  // A failed page is requested three more times, and then only when the user asks.
  expect(logRequests.map(({ status }) => status)).toEqual([200, 500, 500, 500, 500, 200, 200])

  const agent = page.getByRole('combobox', { name: 'Search agents' })
  const selectAgent = async (name: string) => {
    await agent.click()
    await page.keyboard.type(name)
    await page.getByRole('option', { name }).first().click()
  }
  await selectAgent('Mia Hart')
  await expect(table).toHaveAttribute('aria-rowcount', '41')
  await expect(entries.filter({ hasNotText: 'Mia Hart' })).toHaveCount(0)
  await selectAgent('All Agents')
  await expect(entries.filter({ hasNotText: 'Mia Hart' }).first()).toBeVisible()
})

test('the log shows new entries while a later page still waits for the user', async ({
  context,
  service,
}) => {
  await context.clock.install()
  const page = await openSignedIn(context, service, 'anna')
  await openScreen(page, 'Event Log')
  const table = page.getByRole('table', { name: 'Event Log' })
  await expect(table).toHaveAttribute('aria-rowcount', '51')
  const route = 'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/event-logs'
  // The first request is repeated three times.
  service.faults.respondWith(502, { route, times: 4 })
  await page.locator('[data-scrolling-list]').evaluate(list => list.scrollTo(0, list.scrollHeight))
  const retry = page.getByRole('button', { name: 'Try again' })
  await expect(async () => {
    await page.clock.runFor(1_000)
    await expect(retry).toBeVisible({ timeout: 100 })
  }).toPass()
  const row = table
    .getByRole('row')
    .filter({ hasText: (await table.getByRole('row').nth(-3).textContent()) ?? '' })
  const bounds = await row.boundingBox()
  const last = table.getByRole('row').last()
  const oldest = (await last.textContent()) ?? ''

  service.get(agentStatusChanges).add({
    pbxId: DENTAL_PBX_ID,
    user: service.accounts.find('jose'),
    status: 'Training',
    isLoggedIn: false,
    initiator: undefined,
  })
  await page.clock.runFor(61_000)
  // The new entry has moved the oldest one to the next page.
  await expect(last).not.toHaveText(oldest)
  await expect(retry).toBeVisible()
  expect(await row.boundingBox()).toEqual(bounds)
  await page.locator('[data-scrolling-list]').evaluate(list => list.scrollTo(0, 0))
  await expect(table.locator('tbody tr').first()).toContainText('Training')
})

test('the event log reports names that failed to load, and includes the next day after midnight', async ({
  context,
  service,
}) => {
  const endOutage = service.faults.respondWith(503, { route: 'GET /app/v2/users/', times: Infinity })
  await context.clock.install()
  const page = await openSignedIn(context, service, 'anna')
  await openScreen(page, 'Event Log')
  const names = page.getByRole('cell', { name: 'Mia Hart' })
  const notice = page.getByRole('alert').filter({ hasText: 'Something went wrong' })
  await expect(async () => {
    await page.clock.runFor(1_000)
    await expect(notice).toBeVisible({ timeout: 100 })
  }).toPass()
  endOutage()
  await notice.getByRole('button', { name: 'Try again' }).press('Enter')
  await expect(names.first()).toBeVisible()
  await expect(notice).toBeHidden()
  await expect(page.getByRole('main')).toBeFocused()

  const getRequestedUntil = () =>
    service.requests.filter(({ path }) => path.endsWith('/event-logs')).at(-1)?.query.until
  const before = getRequestedUntil()
  await page.clock.fastForward('24:00:00')
  await expect.poll(getRequestedUntil).not.toBe(before)
  await expect(page.getByRole('button', { name: 'Last 30 Days' })).toBeVisible()
})

test('only administrators see the agent screens, which are empty without a call center', async ({
  browser,
  service,
}) => {
  const openAs = async (username: string, pbx: string) => {
    const page = await (await browser.newContext()).newPage()
    await page.goto(`${service.webUrl}/login`)
    await signIn(page, service, username)
    await page.getByRole('option', { name: pbx }).click()
    await expect(page.getByRole('heading', { name: 'Calls' })).toBeVisible()
    return page
  }
  const portal = await openAs('jose', 'Bright Smile Dental')
  const laboratory = await openAs('grace', 'Lakeside Laboratory')
  const requestCount = service.requests.length
  for (const address of ['queue-dashboard', 'agent-status', 'event-log']) {
    await portal.goto(`${service.webUrl}/reporting/${address}`)
    await expect(portal).toHaveURL(`${service.webUrl}/calls`)
    await laboratory.goto(`${service.webUrl}/reporting/${address}`)
    await expect(laboratory.getByRole('main')).toContainText('No data available')
  }
  const requestedPaths = service.requests.slice(requestCount).map(({ path }) => path)
  expect(requestedPaths.filter(path => /user-agents|call-center-queues/.test(path))).toEqual([])
})

test('the call center screens have no accessibility faults in any theme', async ({ context, service }) => {
  const queue = service.get(callQueues)
  queue.answer(queue.join())
  queue.join({ secondsAgo: 60 })
  const page = await openSignedIn(context, service, 'anna')
  const faults: string[] = []
  const check = async (screen: string) => {
    await expect(page.getByRole('main').getByRole('row').nth(1)).toBeVisible()
    const found = [
      ...(await findAccessibilityFaults(page, 'main')),
      ...(await findLowContrastTexts(page, 'main')),
    ]
    faults.push(...found.map(fault => `${screen}: ${fault}`))
  }
  for (const screen of ['Agent Status', 'Event Log']) {
    await openScreen(page, screen)
    await expect(page.getByRole('table', { name: screen })).toBeVisible()
    await check(screen)
  }
  await openScreen(page, 'Queue Dashboard')
  await page.getByRole('combobox', { name: 'Select a call queue' }).click()
  await page.getByRole('option', { name: 'Appointments' }).click()
  await page.getByRole('tab', { name: /^Inactive/ }).click()
  await check('Queue Dashboard')
  expect(faults).toEqual([])
})
