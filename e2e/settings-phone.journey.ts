// The settings of the web phone: its line, how it rings, and its favorites.
import type { BrowserContext, Page } from '@playwright/test'
import agents from '../local-service/records/agents'
import extensions from '../local-service/records/extensions'
import type { LocalService } from '../local-service/service'
import { storeExampleFavoritesAndReload } from '../stage/favorites'
import { openSignedIn } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './phone-fixtures'

test.use({ build: 'release' })

const LOG_OUT = 'PUT /app/v1/extensions/{id}/call-queues/log-out/'

const button = (page: Page, name: string | RegExp) => page.getByRole('main').getByRole('button', { name })
const activate = (page: Page) => button(page, 'Activate Web Phone')
const favorites = (page: Page) => page.getByRole('main').getByRole('listitem')

async function selectItem(page: Page, from: string, item: string): Promise<void> {
  await button(page, from).press('Enter')
  await expect(page.getByRole('menuitem').first()).toBeVisible()
  await page.keyboard.type(item)
  await expect(page.getByRole('menuitem', { name: item })).toBeFocused()
  await page.keyboard.press('Enter')
}

function findLine(service: LocalService, name: string) {
  const line = service.get(extensions).collection.all.find(entry => entry.name === name)
  if (!line) throw new Error(`There is no line ${name}.`)
  return line
}

/** Expects this action to register the phone of this line, which then subscribes to the parking lots. */
async function expectNewPhone(
  { pbx }: LocalService,
  { uuid }: { uuid: string },
  action: () => Promise<unknown>,
) {
  const requestCount = pbx.requests.length
  await action()
  const isReady = () =>
    pbx.requests
      .slice(requestCount)
      .some(
        ({ method, headers }) => method === 'SUBSCRIBE' && headers.some(([, value]) => value.includes(uuid)),
      )
  await expect.poll(isReady).toBe(true)
}

test('a link scrolls to its block of settings, even if the section loads late', async ({
  openDesk,
  service,
}) => {
  const { page } = await openDesk('anna', 500)
  let releaseScript = () => {}
  const released = new Promise<void>(resolve => {
    releaseScript = resolve
  })
  await page.route(/phone-settings.*\.js$/, async route => {
    await released
    await route.continue()
  })
  await page.setViewportSize({ width: 480, height: 500 })
  await page.goto(`${service.webUrl}/settings/phone#caller-id`)
  await expect(page.getByRole('heading', { name: 'Settings' }).first()).toBeAttached()
  releaseScript()
  const block = page.getByRole('group', { name: 'Caller ID' })
  await expect(block).toBeFocused()
  await expect(block).toBeInViewport({ ratio: 1 })
  await page.keyboard.press('Tab')
  const selection = page.getByRole('switch', { name: 'Enable Caller ID selection' })
  await expect(selection).toBeFocused()
  // In this narrow window, nothing may cover the switch.
  await selection.click()
  await expect(selection).toBeChecked()
})

async function openSettings(context: BrowserContext, service: LocalService, username: string): Promise<Page> {
  const page = await openSignedIn(context, service, username)
  await page.goto(`${service.webUrl}/settings/phone`)
  return page
}

test('the only line is activated with one press, and a user without a line reads whom to contact', async ({
  openContext,
  service,
}) => {
  const paul = await openSettings(await openContext(500), service, 'paul')
  await activate(paul).press('Enter')
  await expect(paul.getByRole('dialog')).toContainText('(Ortega & Weiss)')

  const anna = await openSettings(await openContext(500), service, 'anna')
  await expectNewPhone(service, findLine(service, 'Anna Peeters'), () => activate(anna).press('Enter'))
  await expect(button(anna, 'Anna Peeters')).toBeFocused()
})

test('a phone whose script failed to load offline starts by itself once the network is back', async ({
  openContext,
  service,
}) => {
  const context = await openContext(500)
  const page = await openSettings(context, service, 'anna')
  await expect(activate(page)).toBeVisible()
  await context.setOffline(true)
  const failure = page.waitForEvent('requestfailed', request => request.url().includes('/sip-client-'))
  await activate(page).press('Enter')
  await failure
  await expectNewPhone(service, findLine(service, 'Anna Peeters'), () => context.setOffline(false))
})

test('a user with several lines chooses one, and cannot leave it during a call', async ({
  openContext,
  service,
}) => {
  const page = await openSettings(await openContext(500), service, 'lucia')
  const [line, otherLine] = [findLine(service, 'Treatment coordinator'), findLine(service, 'Home office')]
  await expectNewPhone(service, line, () => selectItem(page, 'Activate Web Phone', line.name))
  const caller = service.pbx.getExternalPhone('+12025550199')
  void caller.call(line.uuid)
  await page.getByRole('button', { name: 'Accept Call' }).click()
  await expect.poll(() => caller.hears(500)).toBe(true)
  // For a moment after the dialog has closed, the button that has got the focus back ignores Enter.
  await page.waitForTimeout(500)
  for (const item of [otherLine.name, 'Deactivate Web Phone']) {
    await selectItem(page, line.name, item)
    await expect(page.getByRole('dialog', { name: 'Call in progress' })).toBeVisible()
    await page.keyboard.press('Escape')
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }
  expect(caller.endSignal.aborted).toBe(false)
  caller.hangUp()
  await expect(page.getByRole('region', { name: 'Active Call' })).toBeHidden()
  await expectNewPhone(service, otherLine, async () => {
    await selectItem(page, line.name, otherLine.name)
    await page.getByRole('button', { name: 'Ok', exact: true }).click()
  })
  await expect(button(page, otherLine.name)).toBeVisible()
})

test('turning the phone off signs its line out of the queues, and a failure is shown', async ({
  openContext,
  service,
}) => {
  const page = await openSettings(await openContext(500), service, 'lucia')
  const { states } = service.get(agents)
  const getLogOutStatuses = () =>
    service.requests.filter(({ path }) => path.endsWith('/call-queues/log-out/')).map(({ status }) => status)
  const turnOff = async (name: string) => {
    await selectItem(page, 'Activate Web Phone', name)
    await selectItem(page, name, 'Deactivate Web Phone')
  }
  const line = findLine(service, 'Treatment coordinator')
  states.logIn(line)
  await turnOff(line.name)
  await expect(activate(page)).toBeFocused()
  await expect.poll(() => states.getStatus(line)).toEqual({ status: 'Logged Out' })
  await turnOff('Home office')
  await expect(activate(page)).toBeFocused()
  await expect.poll(getLogOutStatuses).toEqual([204, 404])
  await expect(page.getByRole('dialog')).toBeHidden()

  service.faults.respondWith(403, { route: LOG_OUT })
  await turnOff(line.name)
  await expect(page.getByRole('dialog', { name: 'Unable to update status' })).toBeVisible()
  await page.keyboard.press('Enter')
  await expect(activate(page)).toBeVisible()
})

test('the phone rings silently and sends busy to a second caller, as set', async ({ openDesk, service }) => {
  const { page } = await openDesk('anna', 500)
  const [first, second] = [
    service.pbx.getExternalPhone('+12025550198'),
    service.pbx.getExternalPhone('+12025550199'),
  ]
  const toggleSwitch = (name: string) => page.getByRole('switch', { name }).press('Space')
  const isAudible = () =>
    page.locator('#incoming-call-tone').evaluate((tone: HTMLAudioElement) => !tone.paused)
  await page.getByRole('button', { name: 'Settings', exact: true }).click()
  await page.getByRole('main').getByRole('link', { name: 'Phone' }).click()
  const ring = async () => {
    void first.call('anna')
    await expect(page.getByRole('button', { name: 'Accept Call' })).toBeVisible()
  }
  await ring()
  await expect.poll(isAudible).toBe(true)
  first.hangUp()
  await expect(page.getByRole('button', { name: 'Accept Call' })).toBeHidden()
  await toggleSwitch('Play Ringtone')
  await ring()
  expect(await isAudible()).toBe(false)
  await page.getByRole('button', { name: 'Accept Call' }).click()
  await expect.poll(() => first.hears(500)).toBe(true)
  expect(await second.call('anna')).toBe(486)
  await toggleSwitch('Respond with Busy to Second Call')
  void second.call('anna')
  await expect(page.getByRole('button', { name: 'Hold & Accept' })).toBeVisible()
})

test('changed favorites of the web phone appear in another tab as well', async ({ openDesk, service }) => {
  const { page } = await openDesk('anna', 500)
  await storeExampleFavoritesAndReload(page, service)
  await page.goto(`${service.webUrl}/settings/phone`)
  const phone = await page.context().newPage()
  await phone.goto(`${service.webUrl}/web-phone`)
  await expect(favorites(phone)).toContainText(['Parking 1', 'Mia Hart', 'Laboratory'])
  expect(await findAccessibilityFaults(page)).toEqual([])
  expect(await findLowContrastTexts(page)).toEqual([])

  const dialog = page.getByRole('dialog')
  const save = async () => {
    await page.keyboard.press('Enter')
    await expect(dialog).toHaveCount(0)
  }
  await button(page, 'Remove Parking Spot: Parking 1').press('Enter')
  await expect(button(page, 'Add Parking Spot')).toBeFocused()
  await button(page, 'Add Extension').press('Enter')
  await dialog.getByRole('combobox').click()
  await page.getByRole('option', { name: /^José Núñez/ }).click()
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog).toHaveCount(0)
  await button(page, 'Add Speed Dial').press('Enter')
  await dialog.getByRole('textbox', { name: 'Contact Name' }).fill('Pharmacy')
  await dialog.getByRole('textbox', { name: 'Number' }).fill('2025550177')
  await save()
  await button(page, 'Edit Speed Dial: Laboratory').press('Enter')
  await dialog.getByRole('textbox', { name: 'Contact Name' }).fill('Dental technician')
  await save()
  await expect(favorites(phone)).toContainText(['José Núñez', 'Mia Hart', 'Dental technician', 'Pharmacy'])
  await expect(favorites(phone).filter({ hasText: 'Parking 1' })).toHaveCount(0)
  await button(page, 'Remove Speed Dial: Dental technician').dblclick()
  await expect(favorites(phone).filter({ hasText: 'Dental technician' })).toHaveCount(0)
  await expect(favorites(phone).filter({ hasText: 'Pharmacy' })).toHaveCount(1)
})
