import { openSignedIn, signIn } from '../stage/signed-in-page'
import { expect, test } from './fixtures'

test('the arrow keys load more PBXs at the end of the list, and few are rendered at a time', async ({
  page,
  service,
}) => {
  await page.goto('/login')
  await signIn(page, service, 'thousands')
  const search = page.getByRole('combobox', { name: 'Search PBXs' })
  const list = page.getByRole('listbox')
  const active = list.locator('[data-highlighted]')
  await expect(search).toBeFocused()

  const endDelay = service.faults.delay(3_000, { route: 'GET /app/v1/pbxes/', times: Infinity })
  await search.press('End')
  await search.press('ArrowDown')
  await expect(active).toHaveAttribute('aria-posinset', '100')
  endDelay()
  await expect.poll(() => list.evaluate(element => element.scrollHeight / 40)).toBeGreaterThan(200)
  await search.press('ArrowDown')
  await expect(active).toHaveAttribute('aria-posinset', '101')
  await expect(active).toBeInViewport({ ratio: 1 })
  expect(await list.getByRole('option').count()).toBeLessThanOrEqual(40)
})

test('the next user who signs in sees their own PBXs', async ({ page, service }) => {
  await page.goto('/login')
  await signIn(page, service, 'jose')
  await page.getByRole('option', { name: 'Müller Orthodontics' }).waitFor()
  await page.getByRole('button', { name: 'Back' }).click()
  await signIn(page, service, 'nora')
  await expect(page.getByText('You are not currently a member of any phone system')).toBeVisible()
})

test('when a captive portal responds in place of the service, the list of PBXs can be requested again', async ({
  page,
  service,
}) => {
  await page.goto('/login')
  const list = '**/app/v1/pbxes/?*'
  await page.route(list, route =>
    route.fulfill({
      headers: { 'Access-Control-Allow-Origin': '*' },
      contentType: 'text/html',
      body: '<h1>Welcome to our network</h1>',
    }),
  )
  await signIn(page, service, 'anna')
  const retryButton = page.getByRole('button', { name: 'Try again' })
  await expect(retryButton).toBeVisible()
  await page.unroute(list)
  await retryButton.click()
  await expect(page).toHaveURL('/calls')
})

test('a user who was removed from their PBX reads that they belong to none', async ({ context, service }) => {
  const page = await openSignedIn(context, service, 'mia')
  service.accounts.find('mia').pbx_ids.pop()
  await page.reload()
  await expect(page.getByText('You are not currently a member of any phone system')).toBeVisible()
})
