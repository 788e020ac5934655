import { addManyLinesToUser } from '../stage/many-lines'
import { openSignedIn } from '../stage/signed-in-page'
import { expect, test } from './phone-fixtures'

test.use({ build: 'release' })

test('a rejected registration of the phone is reported, and can be repeated from the status page', async ({
  openDesk,
  service,
}) => {
  const { page } = await openDesk('anna', 440)
  service.pbx.faults.respondWith('REGISTER', 403, { times: Infinity })
  await page.goto('/contacts?x=1')
  const chip = page.getByRole('button', { name: 'Problem detected. Open app status.' })
  await chip.press('Enter')
  const sheet = page.getByRole('dialog', { name: 'App status' })
  await expect(sheet).toContainText('We found a problem.')
  await expect(sheet).toContainText('Registration error')
  const reconnect = sheet.getByRole('button', { name: 'Reconnect' })
  await reconnect.press('Enter')
  await expect(page.locator('[aria-live=polite][aria-atomic=true]')).toHaveText('Registration error')
  await expect(reconnect).toBeFocused()
  service.pbx.faults.clear()
  await reconnect.press('Enter')
  await expect(sheet.getByText('Registered & ready')).toBeFocused()
  await expect(sheet).toContainText('Everything looks good.')
  await page.keyboard.press('Escape')
  await expect(page).toHaveURL(/\/contacts\?x=1$/)
})

test('a failed refresh is not shown as a success, and copied diagnostics contain no token', async ({
  context,
  service,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const page = await openSignedIn(context, service, 'anna')
  await expect(page.getByRole('heading', { name: 'Calls' })).toBeFocused()
  await page.getByRole('button', { name: 'Anna Peeters', exact: true }).click()
  await page.getByRole('menuitem', { name: 'App status' }).click()
  const sheet = page.getByRole('dialog', { name: 'App status' })
  service.faults.respondWith(503, { times: 3 })
  await sheet.getByRole('button', { name: 'Refresh' }).click()
  await expect(sheet).toContainText('Something went wrong')
  service.faults.clear()
  await sheet.getByRole('button', { name: 'Refresh' }).click()
  await expect(sheet).toContainText('Updated')

  await sheet.getByRole('tab', { name: 'Basic' }).press('ArrowRight')
  await expect(sheet.getByRole('tab', { name: 'Advanced' })).toBeFocused()
  await sheet.getByRole('button', { name: 'Copy diagnostics' }).click()
  const copied = await page.evaluate(() => navigator.clipboard.readText())
  expect(Object.keys(JSON.parse(copied)).at(-1)).toBe('copiedAt')
  const token = await page.evaluate(() => JSON.parse(localStorage.authData).appSessionJwts.access_token)
  expect(copied).not.toContain(token)
  await page.keyboard.press('Escape')
  await expect(page.getByRole('button', { name: 'Anna Peeters', exact: true })).toBeFocused()
})

test('an outage of the realtime service is shown, ends by itself, and stays in the list of events', async ({
  context,
  service,
}) => {
  const page = await openSignedIn(context, service, 'anna')
  await expect(page.getByRole('heading', { name: 'Calls' })).toBeFocused()
  await expect.poll(() => service.realtime.connections.length).toBeGreaterThan(0)
  const acceptConnections = service.realtime.rejectConnections(Number.POSITIVE_INFINITY)
  service.realtime.interruptConnections()
  const chip = page.getByRole('button', { name: 'Problem detected. Open app status.' })
  await chip.click()
  const sheet = page.getByRole('dialog', { name: 'App status' })
  await expect(sheet).toContainText('We found a problem.')
  await expect(sheet).toContainText('Reconnecting automatically.')
  await page.keyboard.press('Escape')
  await expect(chip).toBeFocused()
  await chip.press('Enter')
  acceptConnections()
  await expect(sheet).toContainText('Everything looks good.', { timeout: 30_000 })
  await sheet.getByRole('tab', { name: 'Advanced' }).click()
  const events = sheet.getByRole('listitem').filter({ hasText: /^Realtime/ })
  await expect(events).toHaveText([/^Realtime connected\d\d:\d\d:\d\d$/, /^Realtime reconnecting/])
  // The button that opened this dialog disappears once the problem is solved.
  await page.keyboard.press('Escape')
  await expect(page.getByRole('heading', { name: 'Calls' })).toBeVisible()
  await expect(chip).toBeHidden()
})

test('the diagnostics of a call are copied by keyboard alone, without the caller or a token', async ({
  openDesk,
  service,
}) => {
  addManyLinesToUser(service, 'anna')
  const desk = await openDesk('anna', 440)
  const { page } = desk
  await page.context().grantPermissions(['microphone', 'clipboard-read', 'clipboard-write'])
  const caller = service.pbx.getExternalPhone('+12025550101', 'Maria Lopez')
  caller.speak(600)
  const response = caller.call('anna')
  await page.getByRole('button', { name: 'Accept Call' }).click()
  await response

  await page.getByRole('button', { name: 'Anna Peeters', exact: true }).press('Enter')
  await expect(page.getByRole('menuitem', { name: 'Settings' })).toBeFocused()
  await page.keyboard.type('App s')
  await page.keyboard.press('Enter')
  const sheet = page.getByRole('dialog', { name: 'App status' })
  await sheet.getByRole('tab', { name: 'Basic' }).press('ArrowRight')
  await expect(sheet).toContainText('Extensions (999)')
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await expect(sheet).toContainText('Updated')
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  const read = () => page.evaluate(() => navigator.clipboard.readText())
  await expect.poll(read).toMatch(/"copiedAt": "[^"]+"\n}$/)
  const copied = await read()
  const { call, telephony } = JSON.parse(copied)
  expect(call.active).toMatchObject({ status: 'CONNECTED', direction: 'inbound', source: 'softphone' })
  expect(telephony.extensions).toHaveLength(999)
  const token = await page.evaluate(() => JSON.parse(localStorage.authData).appSessionJwts.access_token)
  for (const secret of [token, '2025550101', 'Maria']) expect(copied).not.toContain(secret)
  await desk.expectToHear(600)
  // The page does not render every second, but the copied duration must be current.
  const readDuration = async () => {
    await page.keyboard.press('Enter')
    return JSON.parse(await read()).call.active.durationSeconds
  }
  await expect.poll(readDuration).toBeGreaterThan(call.active.durationSeconds)
})

test('the status page opens without a network, and recovers by itself', async ({ context, service }) => {
  const page = await openSignedIn(context, service, 'anna')
  // The script of the status page must be loaded before the network is gone.
  const hasScript = () =>
    page.evaluate(() => performance.getEntriesByType('resource').some(({ name }) => /status-page/.test(name)))
  await expect.poll(hasScript).toBe(true)
  await context.setOffline(true)
  await page.getByRole('button', { name: 'Problem detected. Open app status.' }).click()
  const sheet = page.getByRole('dialog', { name: 'App status' })
  await expect(sheet).toContainText('Check your Wi-Fi or network cable')
  await context.setOffline(false)
  await expect(sheet).toContainText('Everything looks good.', { timeout: 30_000 })
})
