// Every list recovers from an outage while its page loads, accepts a response without pagination, and resets its search
// when the PBX changes.
import { openSignedIn, signIn, switchPbx } from '../stage/signed-in-page'
import { expect, test } from './fixtures'

/**
 * The address, route and empty message of each list, and whether it has a search that changing the PBX resets. The list
 * of calls keeps its search on purpose.
 */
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

for (const [address, route, emptyText, hasSearch] of LISTS) {
  test(`${address} reports an outage, reloads with the keyboard, and starts again for another PBX`, async ({
    page,
    service,
  }) => {
    await page.goto(`/login?returnUrl=${encodeURIComponent(address)}`)
    await signIn(page, service, 'jose')
    const endOutage = service.faults.respondWith(503, { route, times: Infinity })
    await page.getByRole('option', { name: 'Bright Smile Dental', exact: true }).click()

    const main = page.getByRole('main')
    const rows = main.locator('[data-scrolling-list] [data-index]')
    const retryButton = main.getByRole('button', { name: 'Try again' })
    await expect(retryButton).toBeVisible()
    await expect(main).not.toContainText(emptyText)
    await retryButton.press('Enter')
    await expect(page.locator('[aria-live="assertive"]')).toContainText(/Something went wrong|Error loading/)
    await expect(retryButton).toBeFocused()
    endOutage()
    // The service may respond with a plain list.
    service.faults.reshape('array', { route, times: Infinity })
    await page.keyboard.press('Enter')
    await expect(rows.first()).toBeVisible()
    await expect(main).toBeFocused()

    const search = main.getByRole('textbox', { name: /search/i })
    const previousRows = await rows.allTextContents()
    if (hasSearch) {
      await search.fill('zzzz')
      await expect(main).toContainText(emptyText)
    }
    await switchPbx(page, 'Müller Orthodontics')
    await expect(page).toHaveTitle(/Müller Orthodontics/)
    if (hasSearch) await expect(search).toHaveValue('')
    await expect(rows.first()).toBeVisible()
    await expect.poll(() => rows.allTextContents()).not.toEqual(previousRows)
  })
}

/** The address and route of each list, and the fields that a record may lack. */
const INCOMPLETE = [
  ['/calls', 'GET /calls/', ['pbx', 'from', 'to', 'started_at']],
  ['/missed-calls', 'GET /app/v1/missed-calls/', ['pbx', 'from', 'to', 'started_at', 'created_at']],
  ['/faxes', 'GET /faxes/', ['created_at', 'from_phone_number']],
  ['/admin/devices', 'GET /app/v1/pbxes/{pbxId}/devices/', ['device_mac_address', 'assigned_user']],
  ['/admin/users', 'GET /app/v1/pbxes/{pbxId}/users/', ['user']],
] as const

test('an incomplete record does not prevent its list from being shown', async ({ context, service }) => {
  const page = await openSignedIn(context, service, 'sofia')
  for (const [address, route, missing] of INCOMPLETE) {
    const change = (body: object) => {
      const [first, ...others]: object[] = Reflect.get(body, 'results')
      const incomplete = { ...first, ...Object.fromEntries(missing.map(field => [field, null])) }
      return { ...body, results: [incomplete, ...others] }
    }
    service.faults.reshape(change, { route, times: Infinity })
    await page.goto(address)
    const rows = page.locator(`${address.startsWith('/admin') ? '[role="dialog"]' : 'main'} [data-index]`)
    await expect(rows.nth(1)).toBeVisible()
    await expect(rows.first()).not.toContainText(/Invalid Date|undefined|null/)
  }
})
