// The phone's page, as the people at a front desk use it.
import type { Page } from '@playwright/test'
import { findPaleTexts, findSeriousFaults } from './accessibility'
import { expect, type Listener, test } from './phone-fixtures'

const HOLD_TONE = 330

test.use({ build: 'release' })

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/** In the page itself: the calls in the navigation have some of the same buttons. */
const control = (page: Page, name: string) =>
  page.getByRole('main').getByRole('button', { name, exact: true })
const numberField = (page: Page) => page.getByRole('textbox', { name: 'Phone number to call' })

async function openPhonePage({ page }: Listener): Promise<void> {
  await button(page, 'Web Phone').click()
  await expect(numberField(page)).toBeVisible()
}

async function dial({ page }: Listener, number: string): Promise<void> {
  await page.keyboard.type(number)
  await page.keyboard.press('Enter')
}

/** The second caller gets through as well. */
const BOTH_CALLERS = { hasCallWaiting: false }

test('somebody works through a call by keyboard alone', async ({ openDesk, service }) => {
  const customer = service.pbx.outside('5550101001')
  customer.speak(600)
  const anna = await openDesk('anna', 500, { enableCallerIdSelection: true })
  await openPhonePage(anna)
  const { page } = anna
  await button(page, 'Main number: +1 (202) 555-0101').press('Enter')
  await page.keyboard.type('Emerg')
  await page.getByRole('option', { name: /^Emergencies/ }).click()
  await expect(button(page, 'Emergencies: +1 (202) 555-0102')).toBeFocused()
  expect(await findSeriousFaults(page)).toEqual([])
  expect(await findPaleTexts(page)).toEqual([])
  await page.keyboard.type('5550101001')
  await expect(numberField(page)).toBeFocused()
  await expect(numberField(page)).toHaveValue('(555) 010-1001')
  await page.keyboard.press('Enter')
  await anna.expectToHear(600)
  await expect.poll(() => customer.hears(500)).toBe(true)
  expect(customer.calledBy).toBe('+12025550102')

  await control(page, 'Hold').press('Enter')
  await expect.poll(() => customer.hears(HOLD_TONE)).toBe(true)
  await control(page, 'Hold').press('Enter')
  await expect.poll(() => customer.hears(500)).toBe(true)
  await control(page, 'Keypad').press('Enter')
  await page.keyboard.type('12#')
  await expect.poll(() => customer.digits).toBe('12#')
  await control(page, 'End Call').press('Enter')
  await expect(numberField(page)).toBeFocused()
  await expect(numberField(page)).toHaveValue('')
  expect(customer.gone.aborted).toBe(true)
})

test('a caller is parked, and a colleague who dials the lot has them on the line', async ({
  openDesk,
  service,
}) => {
  const customer = service.pbx.outside('5550101001')
  customer.speak(600)
  const [anna, mia] = await Promise.all([openDesk('anna', 500), openDesk('mia', 800)])
  await Promise.all([openPhonePage(anna), openPhonePage(mia)])
  void customer.call('anna')
  await button(anna.page, 'Accept Call').click()
  await control(anna.page, 'Park').click()
  await control(anna.page, 'Park Call: Parking 1').click()
  await expect(numberField(anna.page)).toBeVisible()
  await expect.poll(() => customer.hears(HOLD_TONE)).toBe(true)
  await dial(mia, '5901')
  await mia.expectToHear(600)
  await expect.poll(() => customer.hears(800)).toBe(true)
})

test('a caller is handed to a colleague once the PBX agrees', async ({ openDesk, service }) => {
  const customer = service.pbx.outside('5550101001')
  customer.speak(600)
  const [{ page }, mia] = await Promise.all([openDesk('anna', 500), openDesk('mia', 800)])
  await button(page, 'Web Phone').click()
  void customer.call('anna')
  await button(page, 'Accept Call').click()
  await control(page, 'Transfer').click()
  const target = page.getByRole('textbox', { name: 'Transfer to number' })
  service.pbx.faults.answer('REFER', 603)
  await target.fill('1003')
  await target.press('Enter')
  await expect(page.getByText(/^Failed to transfer/).first()).toBeVisible()
  await expect.poll(() => customer.hears(500)).toBe(true)

  await target.fill('1003')
  await target.press('Enter')
  await button(mia.page, 'Accept Call').click()
  await expect(numberField(page)).toBeVisible()
  await mia.expectToHear(600)
  await expect.poll(() => customer.hears(800)).toBe(true)
})

test('three people talk, two go on, and a caller is handed to another', async ({ openDesk, service }) => {
  const [customer, supplier] = [service.pbx.outside('5550101001'), service.pbx.outside('5550101002')]
  customer.speak(600)
  supplier.speak(700)
  const anna = await openDesk('anna', 500, BOTH_CALLERS)
  const { page } = anna
  await openPhonePage(anna)
  await dial(anna, customer.number)
  await anna.expectToHear(600)
  void supplier.call('anna')
  await button(page, 'Hold & Accept').click()
  await anna.expectToHear(700)
  await control(page, 'Merge Calls').click()
  await anna.expectToHear(600, 700)
  await expect.poll(() => customer.hears(700) && customer.hears(500)).toBe(true)
  await expect.poll(() => supplier.hears(600) && supplier.hears(500)).toBe(true)
  customer.hangUp()
  await expect.poll(() => supplier.hears(500) && !supplier.hears(600)).toBe(true)
  await anna.expectToHear(700)

  void customer.call('anna')
  await button(page, 'Hold & Accept').click()
  await anna.expectToHear(600)
  await button(page, 'Warm Transfer').click()
  await expect(numberField(page)).toBeVisible()
  await expect.poll(() => customer.hears(700) && supplier.hears(600)).toBe(true)
})

test('what was typed is still there after a caller and after an outage', async ({ openDesk, service }) => {
  const customer = service.pbx.outside('5550101001')
  const anna = await openDesk('anna', 500)
  const { page } = anna
  await openPhonePage(anna)
  await page.keyboard.type('555010')
  void customer.call('anna')
  await button(page, 'Accept Call').click()
  await expect.poll(() => customer.hears(500)).toBe(true)
  customer.hangUp()
  await expect(numberField(page)).toHaveValue('555010')

  await service.pbx.stop()
  await expect(page.getByText('You are Disconnected')).toBeVisible()
  await service.pbx.start()
  await expect(numberField(page)).toHaveValue('555010', { timeout: 40_000 })
  await dial(anna, '1001')
  await expect.poll(() => customer.hears(500)).toBe(true)
})

test('a link dials its number once, as soon as the phone can', async ({ openDesk, service }) => {
  const customer = service.pbx.outside('5550101001')
  customer.speak(600)
  const anna = await openDesk('anna', 500)
  const { page } = anna
  await page.goto(`${service.webUrl}/web-phone?number=5550101001&autoDial=1`)
  await anna.expectToHear(600)
  await expect(page).toHaveURL(`${service.webUrl}/web-phone`)
  customer.hangUp()
  await expect(numberField(page)).toHaveValue('')
  await page.goto(`${service.webUrl}/web-phone?number=5550101002`)
  await expect(numberField(page)).toHaveValue('(555) 010-1002')
  await expect(page).toHaveURL(`${service.webUrl}/web-phone`)
})

test('somebody at lunch sees for how long, and has the phone back afterwards', async ({
  openDesk,
  service,
}) => {
  const backToWork = service.faults.answer(200, {
    route: 'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}',
    times: Infinity,
    body: {
      agent_status: { id: 'lunch', name: 'Lunch', availability: 'Away' },
      updated_at: new Date(Date.now() - 65_000).toISOString(),
    },
  })
  const { page } = await openDesk('anna', 500)
  await button(page, 'Web Phone').click()
  await expect(page.getByText('Away - Lunch')).toBeVisible()
  await expect(page.getByText(/^01:\d\d$/)).toBeVisible()
  backToWork()
  await page.reload()
  await expect(numberField(page)).toBeVisible()
})
