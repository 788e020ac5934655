// What every list must outlive: an outage while its page opens, and another PBX while somebody searches it.

import { signIn, switchPbx } from '../stage/signed-in-page'
import { expect, test } from './fixtures'

/** A list by its address, the route that it asks, what it says when there is nothing, and whether it can be searched. */
// The calls take their search along on purpose.
const LISTS = [
  ['/calls', 'GET /calls/', 'No Calls Found', false],
  ['/call-analytics', 'GET /calls/', 'No Calls Found', false],
  ['/contacts', 'GET /contacts/', 'No Contacts Found', true],
  ['/voicemails', 'GET /voicemails/', 'Nothing is matching', true],
  ['/messaging', 'GET /message-threads/', 'Nothing is matching', true],
  ['/missed-calls', 'GET /app/v1/missed-calls/', 'No missed calls', false],
  ['/faxes', 'GET /faxes/', 'Nothing is matching', true],
  ['/settings/snippets', 'GET /message-snippets/', 'No Snippets Found', false],
  ['/settings/blocked_numbers', 'GET /blocked-numbers/', 'No blocked numbers found', false],
] as const

for (const [address, route, nothing, hasSearch] of LISTS) {
  test(`${address} says that something went wrong, comes back by keyboard, and starts afresh for another PBX`, async ({
    page,
    service,
  }) => {
    await page.goto(`/login?returnUrl=${encodeURIComponent(address)}`)
    await signIn(page, service, 'jose')
    const endOutage = service.faults.answer(503, { route, times: Infinity })
    await page.getByRole('option', { name: 'Bright Smile Dental', exact: true }).click()

    const main = page.getByRole('main')
    const rows = main.locator('[data-scrolling-list] [data-index]')
    const askAgain = main.getByRole('button', { name: 'Try again' })
    await expect(askAgain).toBeVisible()
    await expect(main).not.toContainText(nothing)
    await askAgain.press('Enter')
    await expect(page.locator('[aria-live="assertive"]')).toContainText(/Something went wrong|Error loading/)
    await expect(askAgain).toBeFocused()
    endOutage()
    await page.keyboard.press('Enter')
    await expect(rows.first()).toBeVisible()
    await expect(main).toBeFocused()

    const search = main.getByRole('textbox', { name: /search/i })
    const ofOldPbx = await rows.allTextContents()
    if (hasSearch) {
      await search.fill('zzzz')
      await expect(main).toContainText(nothing)
    }
    await switchPbx(page, 'Müller Orthodontics')
    await expect(page).toHaveTitle(/Müller Orthodontics/)
    if (hasSearch) await expect(search).toHaveValue('')
    await expect(rows.first()).toBeVisible()
    await expect.poll(() => rows.allTextContents()).not.toEqual(ofOldPbx)
  })
}
