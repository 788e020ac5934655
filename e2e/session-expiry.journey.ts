import type { Page } from '@playwright/test'
import { openSignedIn, signIn } from '../stage/signed-in-page'
import { expect, test } from './phone-fixtures'

test.use({ build: 'release' })

const dialog = (page: Page) => page.getByRole('alertdialog', { name: 'Your session has expired' })

/** Makes the page send a request. The dispatched click also works behind the dialog, which may be open already. */
const makeAsk = (page: Page) =>
  page.getByRole('button', { name: 'Voicemail, 4 new', includeHidden: true }).dispatchEvent('click')

test('an expired session stops all requests, and one sign-in restores both tabs as they were', async ({
  context,
  service,
}) => {
  const first = await openSignedIn(context, service, 'anna')
  const second = await context.newPage()
  await second.goto('/calls')
  await expect(second.getByRole('button', { name: 'Voicemail, 4 new' })).toBeVisible()

  // This mark is lost if the second tab reloads, and with it whatever the user was doing there.
  await second.evaluate(() => Object.assign(window, { isSamePage: true }))
  service.accounts.expireAccessToken('anna')
  service.accounts.expireRefreshToken('anna')
  await makeAsk(first)
  await expect(dialog(first)).toBeVisible()
  // The second tab shows the dialog without a request of its own.
  await expect(dialog(second)).toBeVisible()
  await first.keyboard.press('Escape')
  await expect(dialog(first)).toBeVisible()

  const dead = service.requests.findLast(request => request.token)?.token
  const sent = service.requests.length
  await first.getByRole('button', { name: 'Sign in again' }).click()
  await expect(first).toHaveURL(/\/login/)
  expect(service.requests.length).toBe(sent)
  await signIn(first, service, 'anna')
  await expect(dialog(second)).toBeHidden()
  expect(await second.evaluate(() => Reflect.get(window, 'isSamePage'))).toBe(true)
  expect(service.requests.slice(sent).some(request => request.token === dead)).toBe(false)
})

test('a user whose session ends during a call can finish the call first', async ({ openDesk, service }) => {
  const caller = service.pbx.getExternalPhone('5550101001')
  const { page } = await openDesk('anna', 500)
  const other = await page.context().newPage()
  await other.goto(`${service.webUrl}/calls`)
  void caller.call('anna')
  await page.getByRole('button', { name: 'Accept Call' }).click()
  await expect(page.getByRole('button', { name: 'Hold Call' })).toBeVisible()
  await expect(other.getByRole('button', { name: 'Voicemail, 4 new' })).toBeVisible()

  service.accounts.expireAccessToken('anna')
  service.accounts.expireRefreshToken('anna')
  const refused = page.waitForResponse(response => response.status() === 401)
  await makeAsk(page)
  await refused
  await makeAsk(other)
  await other.getByRole('button', { name: 'Sign in again' }).click()
  await other.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }).click()

  await page.getByRole('button', { name: 'End Call' }).click()
  await expect(dialog(page)).toBeVisible()
})
