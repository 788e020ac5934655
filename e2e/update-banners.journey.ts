// The banners above the page in a browser: a new version, notifications and the desktop app.
import { devices, type Page } from '@playwright/test'
import releases from '../local-service/records/releases'
import { StorageKey } from '../renderer/core/storage/storage-keys'
import { openSignedIn } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './recorded-app-link-fixtures'

// The desktop app is only offered on some systems, so the browser identifies itself as one on Windows.
test.use({ userAgent: devices['Desktop Chrome'].userAgent, hasTelemetry: false })

const STRIP = '[data-slot]:not([inert])'
const strip = (page: Page) => page.locator(STRIP)
const button = (page: Page, name: string) => strip(page).getByRole('button', { name, exact: true })

async function removeStoredValue(page: Page, key: string): Promise<void> {
  await page.evaluate(name => localStorage.removeItem(name), key)
  await page.reload()
}

test('a new version is announced in a banner, which can be postponed until the next version', async ({
  context,
  service,
}) => {
  const { web } = service.get(releases)
  const page = await openSignedIn(context, service, 'anna')
  await page.setViewportSize({ width: 480, height: 800 })
  await expect(page.getByRole('heading', { name: 'Calls' })).toBeAttached()
  await expect(strip(page)).toHaveCount(0)
  web.version = '7.0.0'
  await page.reload()
  await expect(strip(page)).toContainText('A new version of the Vantri Web App is available!')
  expect(await findAccessibilityFaults(page, STRIP)).toEqual([])
  expect(await findLowContrastTexts(page, STRIP)).toEqual([])
  for (const name of ['Update Now', 'Remind me later'])
    await expect(button(page, name)).toBeInViewport({ ratio: 1 })
  await button(page, 'Remind me later').press('Enter')
  await expect(strip(page)).toHaveCount(0)
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Calls' })).toBeAttached()
  await expect(strip(page)).toHaveCount(0)

  web.version = '7.0.1'
  await page.reload()
  const reloaded = page.waitForEvent('load')
  await button(page, 'Update Now').press('Enter')
  await reloaded
  await expect(strip(page)).toContainText('A new version')
})

test('a denied request for notifications is repeated after a day, and granting it is confirmed', async ({
  context,
  service,
}) => {
  const page = await openSignedIn(context, service, 'anna')
  await removeStoredValue(page, StorageKey.NotificationsBanner)
  await expect(strip(page)).toContainText('Vantri works best with notifications')
  expect(await findAccessibilityFaults(page, STRIP)).toEqual([])
  expect(await findLowContrastTexts(page, STRIP)).toEqual([])
  await button(page, 'Enable Notifications!').press('Enter')
  await expect(strip(page)).toHaveCount(0)

  await page.evaluate(key => {
    const lastDate = new Date(Date.now() - 25 * 60 * 60_000).toISOString()
    localStorage.setItem(key, JSON.stringify({ lastDate }))
  }, StorageKey.NotificationsBanner)
  await page.reload()
  await expect(button(page, 'Enable Notifications!')).toBeVisible()
  await page.evaluate(() => {
    Notification.requestPermission = async () => 'granted'
  })
  await button(page, 'Enable Notifications!').press('Enter')
  await expect(strip(page)).toContainText('Fantastic')
})

test('the desktop app is offered until the user chooses not to be asked again', async ({
  context,
  service,
}) => {
  const page = await openSignedIn(context, service, 'anna')
  await page.setViewportSize({ width: 480, height: 800 })
  await removeStoredValue(page, StorageKey.DesktopAppDetection)
  await expect(strip(page)).toContainText('Desktop')
  expect(await findAccessibilityFaults(page, STRIP)).toEqual([])
  expect(await findLowContrastTexts(page, STRIP)).toEqual([])
  for (const name of ['Launch App', 'Download', 'Settings', "Don't Ask Again", 'Remind me later']) {
    await expect(button(page, name)).toBeInViewport({ ratio: 1 })
  }
  await button(page, 'Launch App').press('Enter')
  const dialog = page.getByRole('dialog', { name: 'Open in the desktop app' })
  await dialog.getByRole('button', { name: "No, it didn't" }).press('Enter')
  await dialog.getByRole('button', { name: 'Close' }).first().press('Enter')
  await expect(dialog).toHaveCount(0)
  await button(page, "Don't Ask Again").press('Enter')
  await expect(strip(page)).toHaveCount(0)
  const heading = page.getByRole('heading', { name: 'Calls' })
  await expect(heading).toBeFocused()
  await page.reload()
  await expect(heading).toBeAttached()
  await expect(strip(page)).toHaveCount(0)

  await removeStoredValue(page, StorageKey.DesktopAppDetection)
  await button(page, 'Launch App').press('Enter')
  await dialog.getByRole('button', { name: 'Yes, it opened' }).press('Enter')
  await expect(strip(page)).toHaveCount(0)
  await expect(heading).toBeFocused()
})
