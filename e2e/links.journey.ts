/*
 * Checks when a link is handed to the desktop app and when it stays in the browser. The first test
 * sets the stored mode directly and reads the opened app links from the fixture, while the second
 * sets the mode through the settings and answers the question that follows.
 */
import { openSignedIn } from '../stage/signed-in-page'
import { expect, test } from './recorded-app-link-fixtures'

test('links from elsewhere open in the desktop app until the user continues in the browser', async ({
  context,
  service,
  readOpenedLinks,
}) => {
  const page = await openSignedIn(context, service, 'anna')
  // Storage belongs to an origin, so a page of the app must be open when the mode is written.
  await page.evaluate(() => localStorage.setItem('desktopAppDetection', '{"mode":"always"}'))
  // Leaving the app first makes the following address a link opened from elsewhere.
  await page.goto('about:blank')
  await page.goto(`${service.webUrl}/voicemails/3`)
  const notice = page.getByRole('heading', { name: 'We tried to open this page in the desktop app' })
  await expect(notice).toBeVisible()
  // The encoded parameter holds /voicemails/3, which becomes the path of the app link.
  expect(new URL(page.url()).search).toBe('?to=%2Fvoicemails%2F3')
  await expect.poll(readOpenedLinks).toEqual(['vantri://voicemails/3'])

  await page.getByRole('button', { name: 'Continue in browser' }).click()
  await expect(page).toHaveURL(`${service.webUrl}/voicemails/3`)
  await page.goto('about:blank')
  await page.goto(`${service.webUrl}/faxes/4`)
  await expect(page.getByRole('heading', { name: 'Fax' })).toBeAttached()
  // The length is still 1, so the fax was opened without another app link.
  expect(readOpenedLinks()).toHaveLength(1)
})

test('links open in the desktop app only after the user has confirmed that it opens', async ({
  context,
  service,
}) => {
  const page = await openSignedIn(context, service, 'anna', '/settings/profile#desktop-app')
  const block = page.locator('#desktop-app')
  await expect(block).toBeFocused()
  const mode = block.getByRole('button', { name: /^When I open a Vantri link/ })
  const selectMode = async (name: string) => {
    await mode.click()
    await page.getByRole('option', { name }).click()
  }
  // This gives the setting a known value to return to when the user denies that the app opened.
  await selectMode("Don't ask")
  await selectMode('Always open in the desktop app')
  const question = page.getByRole('dialog', { name: 'Open links in the desktop app' })
  await question.getByRole('button', { name: "No, it didn't" }).click()
  await question.getByRole('button', { name: 'Try again' }).click()
  await question.getByRole('button', { name: "No, it didn't" }).click()
  await question.getByRole('button', { name: 'Close' }).last().click()
  await expect(mode).toHaveText("Don't ask")
  await selectMode('Always open in the desktop app')
  await question.getByRole('button', { name: 'Yes, it opened' }).click()
  await expect(mode).toHaveText('Always open in the desktop app')
})
