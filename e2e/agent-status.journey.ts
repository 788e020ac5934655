import type { Page } from '@playwright/test'
import agents from '../local-service/records/agents'
import { DENTAL_PBX_ID, LABORATORY_PBX_ID } from '../local-service/seed'
import type { LocalService } from '../local-service/service'
import {
  openSignedIn,
  openSignedInWithWebPhone,
  signIn,
  signInWithWebPhone,
  switchPbx,
} from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './fixtures'

const POLL_MS = 30_000
const LOG_IN = 'PUT /app/v1/extensions/{id}/call-queues/log-in/'
const LOG_OUT = 'PUT /app/v1/extensions/{id}/call-queues/log-out/'

/** Opens the app as an agent with a phone and agent mode. */
async function openAgent(page: Page, service: LocalService): Promise<Page> {
  await page.clock.install()
  await page.goto(`${service.webUrl}/login`)
  await signInWithWebPhone(page, service, 'jose', { callCenter: { isEnabled: true } })
  await page.getByRole('option', { name: 'Bright Smile Dental' }).click()
  await expect(findControl(page)).toHaveAccessibleName('Out of Queue')
  return page
}

const findControl = (page: Page) => page.getByRole('banner').locator('button[data-variant]')

async function selectStatus(page: Page, status: string): Promise<void> {
  await findControl(page).press('Enter')
  await page.keyboard.type(status)
  await page.keyboard.press('Enter')
}

function isAgentInQueue(service: LocalService, name: string): boolean {
  const { states } = service.get(agents)
  return states
    .listLines(DENTAL_PBX_ID)
    .some(line => line.name === name && states.getQueueAgent(line).isLoggedIn)
}

async function openBoard(page: Page, service: LocalService, name: string) {
  await page.goto(`${service.webUrl}/reporting/agent-status`)
  return page.getByRole('table', { name: 'Agent Status' }).getByRole('row', { name })
}

test('an agent and a supervisor see the same status, no matter who changes it', async ({
  page,
  browser,
  service,
}) => {
  await openAgent(page, service)
  const control = findControl(page)
  await selectStatus(page, 'In Queue')
  await expect(control).toHaveAccessibleName('In Queue')
  await expect(control).toBeFocused()
  await page.clock.runFor(5_000)
  await expect(control).toContainText(/00:0[5-9]/)

  const supervisor = await openSignedIn(await browser.newContext(), service, 'anna')
  const jose = await openBoard(supervisor, service, 'José Núñez')
  await expect(jose).toContainText('In Queue')
  await jose.getByRole('button', { name: 'Change Status: José Núñez' }).press('Enter')
  await supervisor.keyboard.type('Lunch')
  await supervisor.keyboard.press('Enter')
  await expect(jose).toContainText('Away')

  await page.clock.runFor(POLL_MS)
  await expect(control).toHaveAccessibleName(/^Lunch/)
  await page.getByRole('button', { name: 'Web Phone' }).click()
  await expect(page.getByRole('main')).toContainText('Away - Lunch')
  // The number of a link stays in the address until the phone page has read it. It would then be dialed after lunch.
  await page.evaluate(() => {
    history.pushState(null, '', '/web-phone?number=5550134&autoDial=1')
    dispatchEvent(new PopStateEvent('popstate'))
  })
  await expect(page).toHaveURL(/web-phone$/)
})

test('a rejected status is reverted, and the last of two quick changes is kept', async ({
  page,
  service,
}) => {
  await openAgent(page, service)
  const control = findControl(page)
  service.faults.respondWith(404, { route: LOG_IN })
  await selectStatus(page, 'In Queue')
  const errorDialog = page.getByRole('dialog', { name: 'Unable to update status' })
  await expect(errorDialog).toContainText('added to a Call Queue')
  await expect(errorDialog.getByRole('button', { name: 'OK' })).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(control).toHaveAccessibleName('Out of Queue')
  await expect(control).toBeFocused()

  service.faults.delay(1_000, { route: LOG_IN })
  await selectStatus(page, 'In Queue')
  await selectStatus(page, 'Lunch')
  await expect(control).toHaveAccessibleName(/^Lunch/)
  const { states } = service.get(agents)
  const line = states.listLines(DENTAL_PBX_ID).find(({ name }) => name === 'José Núñez')
  if (!line) throw new Error('José has no line')
  await expect.poll(() => states.getUserAgent(line).agent_status?.name).toBe('Lunch')
  expect(states.getQueueAgent(line).isLoggedIn).toBe(false)
  await page.clock.runFor(POLL_MS)
  await expect(control).toHaveAccessibleName(/^Lunch/)
})

test('an agent leaves the queue by logging out on a PBX without agent statuses, and can join it again later', async ({
  page,
  service,
}) => {
  service.accounts.find('jose').pbx_ids.push(LABORATORY_PBX_ID)
  await openAgent(page, service)
  await selectStatus(page, 'In Queue')
  const isInQueue = () => isAgentInQueue(service, 'José Núñez')
  await expect.poll(isInQueue).toBe(true)
  await switchPbx(page, 'Lakeside Laboratory')
  await expect(findControl(page)).toHaveCount(0)
  expect(isInQueue()).toBe(true)

  await page.getByRole('button', { name: 'José Núñez' }).click()
  await page.getByRole('menuitem', { name: 'Log Out' }).click()
  await expect(page).toHaveURL(/\/login/)
  expect(isInQueue()).toBe(false)
  await signIn(page, service, 'jose')
  await page.getByRole('option', { name: 'Bright Smile Dental' }).click()
  await expect(findControl(page)).toHaveAccessibleName('Out of Queue')
})

test('an agent who could not leave the queue when turning off agent mode leaves it by logging out', async ({
  context,
  service,
}) => {
  const settings = { callCenter: { isEnabled: true } }
  const page = await openSignedInWithWebPhone(context, service, 'anna', settings, '/settings/call_center')
  await selectStatus(page, 'In Queue')
  const isInQueue = () => isAgentInQueue(service, 'Anna Peeters')
  await expect.poll(isInQueue).toBe(true)

  service.faults.respondWith(403, { route: LOG_OUT })
  const agentMode = page.getByRole('switch', { name: 'Enable Agent Mode' })
  await agentMode.press('Space')
  await expect(page.getByRole('dialog', { name: 'Unable to update status' })).toBeVisible()
  await page.keyboard.press('Enter')
  await expect(agentMode).not.toBeChecked()
  await page.reload()
  await expect(agentMode).not.toBeChecked()
  expect(isInQueue()).toBe(true)

  await page.getByRole('button', { name: 'Anna Peeters', exact: true }).click()
  await page.getByRole('menuitem', { name: 'Log Out' }).click()
  await expect(page).toHaveURL(/\/login/)
  expect(isInQueue()).toBe(false)
})

test('an administrator adds and selects a status, and turning off agent mode takes them offline', async ({
  context,
  service,
}) => {
  const page = await openSignedInWithWebPhone(context, service, 'anna', {}, '/settings/call_center')
  const main = page.getByRole('main')
  await main.getByRole('switch', { name: 'Enable Agent Mode' }).press('Space')
  await main.getByRole('button', { name: 'New Status' }).press('Enter')
  const dialog = page.getByRole('dialog', { name: 'Add Custom Status' })
  await expect(dialog.getByRole('textbox', { name: 'Status Name' })).toBeFocused()
  expect(await findAccessibilityFaults(page, '[role=dialog]')).toEqual([])

  service.faults.respondWith(500, {
    route: 'POST /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses',
  })
  await page.keyboard.type('Meeting')
  await page.keyboard.press('Enter')
  await expect(dialog.getByRole('textbox', { name: 'Description' })).toBeFocused()
  await page.keyboard.type('With the team')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('status').filter({ hasText: 'Something went wrong' })).toBeVisible()
  await expect(dialog.getByRole('textbox', { name: 'Status Name' })).toHaveValue('Meeting')
  await dialog.getByRole('button', { name: 'Save' }).press('Enter')
  await expect(dialog).toBeHidden()
  await expect(main.getByRole('listitem').filter({ hasText: 'Meeting' })).toContainText('With the team')
  expect([
    ...(await findAccessibilityFaults(page, 'main')),
    ...(await findLowContrastTexts(page, 'main')),
  ]).toEqual([])

  for (const status of ['In Queue', 'Paperwork', 'Meeting']) {
    await selectStatus(page, status)
    await expect(findControl(page)).toHaveAccessibleName(new RegExp(`^${status}`))
    expect([
      ...(await findAccessibilityFaults(page, 'header')),
      ...(await findLowContrastTexts(page, 'header')),
    ]).toEqual([])
  }
  const phone = page.getByRole('button', { name: 'Web Phone' })
  await phone.click()
  await expect(main).toContainText('Away - Meeting')
  await page.goto('/settings/call_center')
  await main.getByRole('switch', { name: 'Enable Agent Mode' }).press('Space')
  await phone.click()
  await expect(main).not.toContainText('Away')
  await expect(main.getByRole('heading').first()).toBeVisible()
  await expect(await openBoard(page, service, 'Anna Peeters')).toContainText('Offline')
})
