// Settings of this device: notifications of calls and texts, and keyboard shortcuts.
import { getChromiumLaunchOptions } from '../stage/chromium'
import { openSignedIn, signIn } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './desktop-fixtures'

// The headless build of Chromium doesn't report a changed permission to the page.
test.use({ launchOptions: getChromiumLaunchOptions() })

test('the settings ask for notifications, and show that the browser blocks them until it allows them', async ({
  context,
  service,
}) => {
  const page = await openSignedIn(context, service, 'anna', '/settings/notifications')
  const alert = page.getByText("You've blocked notifications")
  const sound = page.getByRole('switch', { name: 'Play Sound for New Texts' })
  await expect(page.getByRole('button', { name: 'Enable Notifications!' })).toBeVisible()
  await expect(alert).toBeHidden()
  expect(await findLowContrastTexts(page, 'main')).toEqual([])
  // This denies all other permissions.
  await context.grantPermissions(['geolocation'])
  await expect(alert).toBeVisible()
  await expect(sound).toBeDisabled()
  await expect(page.getByText('Call and Text Notification Window')).toHaveCount(0)
  await context.grantPermissions(['notifications'])
  await expect(alert).toBeHidden()
  await expect(sound).toBeEnabled()
  await expect(page.getByRole('button', { name: 'Test notification' })).toBeVisible()
  expect(await findAccessibilityFaults(page, 'main')).toEqual([])
  expect(await findLowContrastTexts(page, 'main')).toEqual([])

  const article = page.waitForEvent('popup')
  await page.getByRole('link', { name: 'How do I turn on/off notifications' }).click()
  await expect((await article).locator('body')).toContainText('notifications')
})

test('the settings turn the popup on and off, move it to a corner, and show example calls in it', async ({
  install,
  service,
}) => {
  const app = await install({ page: 'built' })
  const main = await app.page()
  await signIn(main, service, 'anna')
  await expect(main.getByRole('heading', { name: 'Calls' })).toBeFocused()
  await main.getByRole('button', { name: 'Settings', exact: true }).click()
  await main.getByRole('link', { name: 'Notifications', exact: true }).click()
  const popupSwitch = main.getByRole('switch', { name: /^Try out our new notification window/ })
  await expect(popupSwitch).toBeChecked()
  const popup = await app.page('/popup')
  const readPopup = async () => (await app.windows())[1]

  await main.getByRole('button', { name: 'Show example' }).press('Enter')
  await expect.poll(readPopup).toMatchObject({ visible: true, bounds: { x: 1483, y: 20 } })
  await expect(popup.getByRole('listitem')).toContainText(['Jordan Whitfield', 'Maya Castellan'])
  await expect(popup.getByRole('tab')).toHaveText([/2/, /3/])
  await popup.evaluate(() => window.vantri?.send('hide-popup-window'))
  await expect.poll(readPopup).toMatchObject({ visible: false })
  await main.getByRole('button', { name: 'Show example' }).press('Enter')
  await expect.poll(readPopup).toMatchObject({ visible: true })
  const corner = (name: string) => main.getByRole('radio', { name })
  await corner('Top Right').focus()
  await main.keyboard.press('ArrowDown')
  await expect(corner('Bottom Left')).toBeChecked()
  await expect.poll(readPopup).toMatchObject({ bounds: { x: 20 } })
  expect(await findAccessibilityFaults(main, 'main')).toEqual([])
  expect(await findLowContrastTexts(main, 'main')).toEqual([])

  await popupSwitch.press('Space')
  await expect.poll(() => app.windows()).toHaveLength(1)
  await expect(main.getByRole('radiogroup')).toHaveCount(0)
  await popupSwitch.press('Space')
  await expect.poll(readPopup).toMatchObject({ bounds: { x: 20 } })
})

test('the sample recording responds to each key that is listed beside it', async ({ context, service }) => {
  const page = await openSignedIn(context, service, 'anna', '/settings/shortcuts')
  const sample = page.locator('audio')
  const read = <Field extends 'currentTime' | 'duration' | 'paused' | 'muted'>(field: Field) =>
    sample.evaluate((audio: HTMLAudioElement, name) => audio[name], field)
  await expect(page.getByRole('slider')).toHaveAttribute('aria-valuetext', '0:00 of 0:30')
  await expect(page.getByRole('term')).toHaveText(['Space Bar', 'M', '←', '→', 'Shift←', 'Shift→'])

  await page.keyboard.press('Space')
  await expect.poll(() => read('currentTime')).toBeGreaterThan(0)
  await page.keyboard.press('Space')
  expect(await read('paused')).toBe(true)
  await page.getByRole('button', { name: 'Jump to Answer' }).click()
  const steps = [
    ['ArrowRight', 15.251],
    ['Shift+ArrowLeft', 12.251],
    ['Shift+ArrowRight', 15.251],
    ['ArrowLeft', 5.251],
  ] as const
  for (const [keys, moment] of steps) {
    await page.keyboard.press(keys)
    expect(await read('currentTime')).toBeCloseTo(moment)
  }
  await page.keyboard.press('m')
  expect(await read('muted')).toBe(true)
  expect(await findAccessibilityFaults(page, 'main')).toEqual([])
  expect(await findLowContrastTexts(page, 'main')).toEqual([])
})

test('the hotkey that dials a copied number works only if the system has registered it', async ({
  install,
  service,
}) => {
  const app = await install({ page: 'built' })
  const main = await app.page()
  await signIn(main, service, 'ivy')
  await expect(main.getByRole('heading', { name: 'Calls' })).toBeFocused()
  await main.getByRole('button', { name: 'Settings', exact: true }).press('Enter')
  await main.getByRole('link', { name: 'Experiments' }).press('Enter')
  const button = (name: string) => main.getByRole('button', { name, exact: true })
  const status = main.getByText('Hotkey Status:').locator('..')
  const selectKey = async (key: string) => {
    await main.getByRole('combobox', { name: 'Key:' }).press('Enter')
    await main.keyboard.type(key)
    await main.getByRole('option', { name: key, exact: true }).click()
    await button('Set Hotkey').press('Enter')
  }
  await expect(button('Enable Hotkey')).toHaveAttribute('aria-disabled', 'true')
  await app.reserveShortcut('Shift+Ctrl+J')
  for (const name of ['Control', 'Shift']) await main.getByRole('switch', { name }).press('Space')
  await selectKey('J')
  await expect(main.getByRole('status').filter({ hasText: 'Failed to save Hotkey' })).toBeVisible()
  await expect(status).toContainText('Disabled')
  expect(await findAccessibilityFaults(main, 'main')).toEqual([])
  expect(await findLowContrastTexts(main, 'main')).toEqual([])

  await selectKey('K')
  await expect(status).toContainText('Enabled')
  await selectKey('L')
  await expect(main.getByText('Current Hotkey')).toContainText('Shift + Control + L')
  await expect.poll(app.shortcuts).not.toContain('Shift+Ctrl+K')

  await app.writeClipboard('(202) 555-0123')
  await app.pressShortcut('Shift+Ctrl+K')
  await expect(main).toHaveURL(/\/settings\/experiments/)
  await app.pressShortcut('Shift+Ctrl+L')
  await expect(main).toHaveURL(/\/web-phone/)
})
