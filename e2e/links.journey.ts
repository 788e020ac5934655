import type { Page } from '@playwright/test'
import { openSignedIn } from '../stage/signed-in-page'
import { expect, test } from './fixtures'

/** The links to the desktop app that the page follows from now on; one that its host forbids is none. */
async function followAppLinks(page: Page): Promise<string[]> {
  const followed: string[] = []
  const session = await page.context().newCDPSession(page)
  await session.send('Page.enable')
  session.on('Page.frameRequestedNavigation', ({ url }) => followed.push(url))
  page.on('console', message => message.text().startsWith('Framing') && followed.push('forbidden'))
  return followed
}

test('hands a page that was opened from elsewhere to the desktop app, once, and says so', async ({
  context,
  service,
}) => {
  const page = await openSignedIn(context, service, 'anna')
  const followed = await followAppLinks(page)
  await page.evaluate(() => localStorage.setItem('desktopAppDetection', '{"mode":"always"}'))
  await page.goto('about:blank')
  await page.goto(`${service.webUrl}/voicemails/3`)
  const notice = page.getByRole('heading', { name: 'We tried to open this page in the desktop app' })
  await expect(notice).toBeVisible()
  expect(new URL(page.url()).search).toBe('?to=%2Fvoicemails%2F3')
  await expect.poll(() => followed).toEqual(['vantri://voicemails/3'])

  await page.getByRole('button', { name: 'Continue in browser' }).click()
  await expect(page).toHaveURL(`${service.webUrl}/voicemails/3`)
  await page.goto('about:blank')
  await page.goto(`${service.webUrl}/faxes/4`)
  await expect(page.getByRole('heading', { name: 'Fax' })).toBeAttached()
  expect(followed).toHaveLength(1)
})
