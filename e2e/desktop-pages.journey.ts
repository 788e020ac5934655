// The real pages in the real shell: what the one asks for, the other does.
import type { Page } from '@playwright/test'
import type { DesktopApp } from '../desktop-stand-in/desktop-app'
import type { LocalService } from '../local-service/service'
import { POPUP_EXAMPLE_CALLS } from '../renderer/phone/popup-examples'
import { expect, test } from './desktop-fixtures'
import { signIn } from './fixtures'

/** The main window with somebody signed in. */
async function openMainWindow(app: DesktopApp, service: LocalService): Promise<Page> {
  const page = await app.page()
  await signIn(page, service, 'anna')
  await page.waitForURL(url => !/\/(login|select-pbx)/.test(url.pathname))
  return page
}

const readAddress = (page: Page) => {
  const { pathname, search } = new URL(page.url())
  return pathname + search
}

test('opens with the number that it was started with, once', async ({ install, service }) => {
  const app = await install({ page: 'built', args: ['tel:+15551234567'] })
  const page = await openMainWindow(app, service)
  await expect.poll(() => readAddress(page)).toBe('/web-phone?number=%2B15551234567')
  await page.getByRole('button', { name: /^Voicemail/ }).click()
  await page.reload()
  await expect(page).toHaveTitle(/^Voicemail/)
  await app.launchAgain('vantri://calls/../admin')
  await app.launchAgain('vantri://Analytics/5?x=1')
  await expect.poll(() => readAddress(page)).toBe('/call-analytics/5?x=1')
})

test('comes forward with the number that was copied elsewhere, or says that its keys are taken', async ({
  install,
  service,
}) => {
  const app = await install({ page: 'built' })
  const page = await openMainWindow(app, service)
  const chooseKeys = async (keyCombo: string) => {
    const experiments = JSON.stringify({ globalPhoneCapture: { enabled: true, keyCombo } })
    await page.evaluate(text => localStorage.setItem('experiments', text), experiments)
    await page.reload()
  }
  await app.takeShortcut('Ctrl+Shift+E')
  await chooseKeys('Ctrl+Shift+E')
  await expect(page.getByText('Failed to save Hotkey')).toBeVisible()

  await chooseKeys('Ctrl+Shift+D')
  await expect.poll(() => app.shortcuts()).toContain('Ctrl+Shift+D')
  await app.leaveProgram()
  await app.writeClipboard('(555) 123-4567')
  await app.pressShortcut('Ctrl+Shift+D')
  await expect.poll(() => readAddress(page)).toBe('/web-phone?number=(555)%20123-4567')
  expect((await app.windows())[0]).toMatchObject({ focused: true })
})

test('a call brings up the popup, which shrinks, grows and goes when it is told to', async ({
  install,
  service,
}) => {
  const app = await install({ page: 'built' })
  const main = await openMainWindow(app, service)
  const popup = await app.page('/popup')
  const readPopup = async () => (await app.windows())[1]
  // Playwright waits for frames before it clicks, and a window without the focus draws them when it likes.
  const press = (page: Page, name: string) => page.getByRole('button', { name }).dispatchEvent('click')
  await main.evaluate(
    calls => window.vantri?.sharedVariables.setValue('CallList', calls),
    POPUP_EXAMPLE_CALLS,
  )
  await expect.poll(readPopup).toMatchObject({ visible: true, bounds: { height: 739 } })
  await press(popup, 'Minimize')
  await expect.poll(readPopup).toMatchObject({ bounds: { width: 417, height: 80 } })
  await press(popup, 'Expand')
  await expect.poll(readPopup).toMatchObject({ bounds: { width: 417, height: 739 } })
  await press(popup, 'Dismiss')
  await expect.poll(readPopup).toMatchObject({ visible: false })

  // The page of its own that some users try shows the same.
  await main.evaluate(() => window.vantri?.popupWindow.sendCallPopSetting('{"leanPopup":true}'))
  const smallPage = await app.page('/popup.html')
  await press(smallPage, 'Vantri')
  await expect.poll(app.windows).toMatchObject([{ focused: true }, { visible: false }])
})
