// Covers the screens and messages about updates of the desktop app.
import type { Locator, Page } from '@playwright/test'
import type { DesktopApp } from '../desktop-stand-in/desktop-app'
import releases from '../local-service/records/releases'
import type { LocalService } from '../local-service/service'
import { WINDOWS_MACHINE } from '../stage/installed-app'
import { pressInBackground } from '../stage/press-in-background'
import { signIn, signInWithWebPhone } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, runAndWaitForRestart, test } from './desktop-fixtures'

async function openSettings(app: DesktopApp, service: LocalService): Promise<Page> {
  const page = await app.page()
  await signIn(page, service, 'anna')
  await page.getByRole('button', { name: 'Settings', exact: true }).press('Enter')
  await page.getByRole('link', { name: 'Updates' }).press('Enter')
  await expect(page.getByText('Current: Production')).toBeVisible()
  return page
}

/** Checks for updates until the element is visible. A check that was already running may have missed the release. */
async function checkUntil(page: Page, element: Locator): Promise<void> {
  await expect(async () => {
    await page.evaluate(() => window.vantri?.updates.check())
    await expect(element).toBeVisible()
  }).toPass()
}

test.skip(process.platform === 'win32', 'The simulated installer is started by a shell script.')

test('a new release is found, described and installed, and a failed check is reported', async ({
  install,
  service,
}) => {
  const { bucket } = service.get(releases)
  const app = await install({ page: 'built', machine: WINDOWS_MACHINE })
  const page = await openSettings(app, service)
  const strip = page.locator('[data-slot]:not([inert])')
  const menu = page.getByRole('navigation', { name: 'Settings' })
  const check = () => menu.getByRole('button', { name: 'Check for Updates' }).press('Enter')
  await check()
  await expect(menu).toContainText('App is up-to-date')
  bucket.release('1.2.0', { hasWrongChecksum: true })
  await check()
  await expect(menu).toContainText('An error occurred while checking for updates.')
  await expect(page.locator('[aria-live=polite]').filter({ hasText: 'An error occurred' })).toHaveCount(1)
  bucket.simulateFault(500, { file: 'latest', times: 2 })
  await check()
  await expect(menu.getByRole('button', { name: 'Check for Updates' })).toBeEnabled()
  await check()
  await expect(strip.getByRole('button', { name: 'Download latest version' })).toBeVisible()
  expect(await findLowContrastTexts(page, '[data-slot]:not([inert])')).toEqual([])

  bucket.release('1.2.1', { notes: '# Faster\n\n- <b>Calls</b> [x](/contacts)' })
  await check()
  await expect(strip).toContainText('Version 1.2.1 of Vantri is available!')
  await strip.getByRole('button', { name: "What's New" }).press('Enter')
  const notes = page.getByRole('dialog', { name: "What's New" })
  await expect(notes.getByRole('button', { name: '1.2.1 (Latest)' })).toHaveAttribute('aria-expanded', 'true')
  await expect(notes.getByRole('listitem')).toHaveText('<b>Calls</b> x')
  await expect(notes.getByRole('link')).toHaveCount(0)
  expect(await findAccessibilityFaults(page, '[role=dialog]')).toEqual([])
  await notes.getByRole('button', { name: 'Done' }).press('Enter')
  await expect(notes).toHaveCount(0)
  await app.launchAgain('vantri://changelog')
  await notes.getByRole('button', { name: 'Done' }).press('Enter')
  const next = await runAndWaitForRestart(app, () =>
    menu.getByRole('button', { name: 'Restart & Update' }).press('Enter'),
  )
  const status = await next.evaluate(() => window.vantri?.channels.getUpdaterStatus())
  expect(status).toMatchObject({ currentVersion: '1.2.1' })
})

test('a version that is no longer supported shows only the screen for updating, once the user has no unsaved changes', async ({
  install,
  service,
}) => {
  const { bucket } = service.get(releases)
  const app = await install({ page: 'built', machine: WINDOWS_MACHINE })
  const page = await openSettings(app, service)
  await page.getByRole('link', { name: 'Snippets' }).press('Enter')
  await page.getByRole('button', { name: 'New', exact: true }).press('Enter')
  const shortcut = page.getByRole('textbox', { name: 'Shortcut', exact: true })
  await shortcut.fill('open')
  bucket.setRequirements({ minimumVersion: '1.2.0' })
  bucket.release('1.2.0')
  await checkUntil(page, page.getByText('Save or discard your changes to update.'))
  await app.quit()
  const question = await app.nextBox()
  expect(question.title).toBe('Unsaved Changes')
  question.clickButton('Cancel')
  await expect(shortcut).toHaveValue('open')

  await shortcut.fill('')
  const title = page.getByRole('heading', { name: 'Update required' })
  await expect(title).toBeFocused()
  await expect(page.getByRole('navigation')).toHaveCount(0)
  expect(await findAccessibilityFaults(page, 'main')).toEqual([])
  expect(await findLowContrastTexts(page, 'main')).toEqual([])
  bucket.simulateFault('silence')
  await page.reload()
  const restart = page.getByRole('button', { name: 'Restart to update' })
  await expect(title).toBeVisible()
  bucket.clearFaults()
  await expect(restart).toBeVisible({ timeout: 60_000 })
  const next = await runAndWaitForRestart(app, () => restart.press('Enter'))
  await expect(next.getByRole('heading', { name: 'Update required' })).toHaveCount(0)
  await expect(next.getByRole('button', { name: 'Settings', exact: true })).toBeVisible()
})

test.describe('with a phone', () => {
  test.use({ hasPbx: true })

  test('a version that becomes unsupported during a call works until the call ends, and then accepts no calls', async ({
    install,
    service,
  }) => {
    const { bucket } = service.get(releases)
    const args = ['--ignore-certificate-errors', '--use-fake-device-for-media-stream']
    const app = await install({ page: 'built', machine: WINDOWS_MACHINE, args })
    const page = await app.page()
    await signInWithWebPhone(page, service, 'anna')
    await expect(page.getByRole('heading', { name: 'Calls' })).toBeFocused()
    const hasPhone = () => service.pbx.requests.some(({ method }) => method === 'SUBSCRIBE')
    await expect.poll(hasPhone, { timeout: 30_000 }).toBe(true)
    const maria = service.pbx.getExternalPhone('+12025550101', 'Maria Lopez')
    const response = maria.call('anna')
    const popup = await app.page('/popup')
    await pressInBackground(popup.getByRole('button', { name: 'Accept incoming call' }))
    expect(await response).toBe(200)

    bucket.setRequirements({ minimumVersion: '1.2.0' })
    bucket.release('1.2.0')
    bucket.simulateFault('standstill', { file: '.exe' })
    await page.getByRole('button', { name: 'Settings', exact: true }).press('Enter')
    await page.getByRole('link', { name: 'Updates' }).press('Enter')
    const strip = page.locator('[data-slot]:not([inert])')
    await checkUntil(page, strip.getByText('When your call ends, you must update to continue.'))
    await expect(strip.getByRole('button')).toHaveCount(0)
    await app.launchAgain('vantri://changelog')
    await expect(page.getByRole('dialog', { name: "What's New" })).toBeVisible()
    expect(await app.notifications()).toEqual([])

    maria.hangUp()
    const title = page.getByRole('heading', { name: 'Update required' })
    await expect(title).toBeFocused()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    await expect.poll(app.windows).toMatchObject([{ visible: true }, { visible: false }])
    expect(await app.notifications()).toMatchObject([{ title: 'Vantri needs an update' }])
    expect(await maria.call('anna')).toBe(480)

    await page.clock.install()
    await page.reload()
    await expect(title).toBeFocused()
    const copy = page.getByRole('button', { name: 'Copy download link' })
    await page.clock.fastForward(110_000)
    await expect(copy).toHaveCount(0)
    await page.clock.fastForward(10_000)
    await copy.press('Enter')
    expect(await app.readClipboard()).toMatch(/\/Vantri%20Vavov%20Setup\.exe$/)
  })
})

test('the app switches to another release channel after a restart, and keeps the old one if the download fails', async ({
  install,
  service,
}) => {
  const { bucket } = service.get(releases)
  bucket.release('1.1.4', { channel: 'prod' })
  bucket.release('1.3.0', { channel: 'beta' })
  const app = await install({ page: 'built', machine: WINDOWS_MACHINE })
  const page = await openSettings(app, service)
  const selectChannel = async (window: Page, name: string) => {
    await window.getByRole('combobox', { name: 'Select a channel' }).press('Enter')
    await window.getByRole('option', { name }).click()
    await window.getByRole('button', { name: 'Switch Channel' }).press('Enter')
  }
  bucket.simulateFault('break', { file: '.exe', times: 5 })
  await selectChannel(page, 'Beta')
  await expect(page.getByText('Pre-release Channel')).toBeVisible()
  const question = page.getByRole('alertdialog', { name: 'Restart Required' })
  expect(await findAccessibilityFaults(page, '[role=alertdialog]')).toEqual([])
  await question.getByRole('button', { name: 'Begin Switch' }).press('Enter')
  const failure = page.getByRole('alertdialog', { name: 'Channel Unavailable' })
  const reason = (await failure.getByRole('paragraph').textContent()) ?? ''
  await failure.getByRole('button', { name: 'Cancel' }).press('Enter')
  await expect(failure).toHaveCount(0)
  await expect(page.getByText(reason, { exact: true })).toBeVisible()
  bucket.clearFaults()
  await page.getByRole('button', { name: 'Check for Updates' }).press('Enter')
  await expect(page.getByRole('navigation', { name: 'Settings' })).toContainText('App is up-to-date')

  await page.getByRole('button', { name: 'Switch Channel' }).press('Enter')
  const next = await runAndWaitForRestart(app, () =>
    question.getByRole('button', { name: 'Begin Switch' }).click(),
  )
  await next.getByRole('button', { name: 'Settings', exact: true }).press('Enter')
  await next.getByRole('link', { name: 'Updates' }).press('Enter')
  await expect(next.getByText('Current: Beta')).toBeVisible()
  await selectChannel(next, 'Production')
  const back = await runAndWaitForRestart(app, () =>
    next.getByRole('button', { name: 'Begin Switch' }).click(),
  )
  const status = await back.evaluate(() => window.vantri?.channels.getUpdaterStatus())
  expect(status).toMatchObject({ currentVersion: '1.1.4', settingsChannel: 'prod' })
})
