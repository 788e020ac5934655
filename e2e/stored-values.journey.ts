import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { chromium } from '@playwright/test'
import { StorageKey } from '@/core/storage/storage-keys'
import { getChromiumLaunchOptions } from '../stage/chromium'
import { installMockMicrophone } from '../stage/page-sound'
import { signIn } from '../stage/signed-in-page'
import { expect, test } from './phone-fixtures'

test.use({ build: 'release' })

/** The session and the selected line, without which the test has no phone. */
const REQUIRED_KEYS: string[] = [StorageKey.AuthData, StorageKey.UserSessionData, StorageKey.AppSettings]

for (const text of ['null', '"{}"', '[null]']) {
  test(`the app opens and places calls although every other stored value is ${text}`, async ({
    openDesk,
    service,
  }) => {
    const customer = service.pbx.getExternalPhone('5550101001')
    const { page } = await openDesk('anna', 500)
    const keys = Object.values(StorageKey).filter(key => !REQUIRED_KEYS.includes(key))
    await page.evaluate(
      ([keys, text]) => {
        for (const key of keys) localStorage.setItem(key, text)
      },
      [keys, text] as const,
    )
    await page.goto('/web-phone')
    const number = page.getByRole('textbox', { name: 'Phone number to call' })
    await number.fill(customer.number)
    await number.press('Enter')
    await expect.poll(() => customer.callerId).not.toBe('')
  })
}

test('a user whose browser blocks site data signs in, learns that nothing is stored, sends texts and takes a call', async ({
  service,
}, info) => {
  const profile = info.outputPath('profile')
  const settings = { profile: { default_content_setting_values: { cookies: 2 } } }
  mkdirSync(join(profile, 'Default'), { recursive: true })
  writeFileSync(join(profile, 'Default/Preferences'), JSON.stringify(settings))
  const context = await chromium.launchPersistentContext(profile, {
    ...getChromiumLaunchOptions(['--autoplay-policy=no-user-gesture-required']),
    ignoreHTTPSErrors: true,
    permissions: ['microphone'],
  })
  await context.addInitScript(installMockMicrophone)
  // Firefox also blocks messages to other tabs.
  await context.addInitScript(() => {
    window.BroadcastChannel = class extends BroadcastChannel {
      constructor(name: string) {
        super(name)
        throw new DOMException('The operation is insecure.', 'SecurityError')
      }
    }
  })
  const page = await context.newPage()
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await page.goto(`${service.webUrl}/web-phone`)
  await signIn(page, service, 'anna')
  await expect(page.getByRole('status').filter({ hasText: "can't store your changes" })).toBeVisible()

  await button('Text, 3 new').click()
  await button('Omar Haddad').click()
  const texts = ['Are you coming?', 'We are open until five.']
  for (const text of texts) {
    await page.getByRole('textbox', { name: 'Message Omar Haddad' }).fill(text)
    await page.keyboard.press('Enter')
  }
  const sent = page.getByRole('main').getByRole('listitem').filter({ hasText: 'You, ' })
  await expect(sent.filter({ hasNotText: 'Uploading...' }).last()).toContainText(texts[1] ?? '')
  await expect(page.getByRole('main')).not.toContainText(/Uploading...|Failed to upload/)

  await button('Web Phone').click()
  await button('Activate Phone').click()
  // The state of the parking lots comes from the PBX.
  await expect(page.getByRole('main')).toContainText('Available')
  void service.pbx.getExternalPhone('5550101001').call('anna')
  await button('Accept Call').click()
  await expect(button('End Call').first()).toBeVisible()

  await page.getByRole('banner').getByRole('button', { name: 'Anna Peeters' }).click()
  await page.getByRole('menuitem', { name: 'App status' }).click()
  await page.getByRole('tab', { name: 'Advanced' }).click()
  await expect(page.getByRole('dialog')).toContainText(/Local storage\s*Blocked/)
  await context.close()
  rmSync(profile, { recursive: true })
})
