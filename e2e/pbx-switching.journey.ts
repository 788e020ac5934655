import type { Page } from '@playwright/test'
import type { LocalService } from '../local-service/service'
import { signIn } from '../stage/signed-in-page'
import { expect, test } from './fixtures'

/** The page has come to rest once its heading has the focus. */
async function openPbx(page: Page, service: LocalService, username: string, name: string): Promise<void> {
  await page.goto('/login')
  await signIn(page, service, username)
  await page.getByRole('option', { name, exact: true }).click()
  await expect(page.getByRole('heading', { name: 'Calls' })).toBeFocused()
}

test('another PBX is chosen by keyboard alone, and nothing of the old one is left', async ({
  page,
  service,
}) => {
  await openPbx(page, service, 'jose', 'Bright Smile Dental')
  await expect(page).toHaveTitle(/Bright Smile Dental/)

  const switcher = page.getByRole('banner').getByRole('button', { name: /^Switch PBX/ })
  await switcher.press('Enter')
  const current = page.getByRole('option', { name: 'Bright Smile Dental' })
  await expect(current).toBeFocused()
  await expect(current).toHaveAttribute('aria-current', 'true')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  const question = page.getByRole('dialog', { name: 'Change Your Current PBX' })
  await expect(question).toContainText('voicemails from Bright Smile Dental will not be available')
  await page.keyboard.press('Escape')
  await expect(switcher).toBeFocused()
  await expect(question).toHaveCount(0)

  await page.keyboard.press('Enter')
  await page.getByRole('option', { name: 'Müller Orthodontics' }).click()
  await question.getByRole('button', { name: 'Ok', exact: true }).press('Enter')
  await expect(page.getByRole('status').filter({ hasText: 'PBX changed to:' })).toContainText(
    'Müller Orthodontics',
  )
  await expect(switcher).toBeFocused()
  await expect(page).toHaveTitle(/Müller Orthodontics/)
  await expect(page.locator('body')).not.toContainText('Bright Smile')
})

test('one of 3,000 PBXs is found from the account menu, and the question can be waived', async ({
  page,
  service,
}) => {
  await openPbx(page, service, 'thousands', 'Riverside Dental 1')
  const account = page.getByRole('button', { name: 'Theo Sands' })
  const dialog = page.getByRole('dialog', { name: 'Switch PBX' })
  const switchTo = async (name: string) => {
    await account.press('Enter')
    await page.keyboard.type('sw')
    await page.keyboard.press('Enter')
    await expect(dialog.getByRole('combobox', { name: 'Search PBXs' })).toBeFocused()
    await page.keyboard.type(name)
    await expect(dialog.getByRole('option')).toHaveCount(1)
    await page.keyboard.press('ArrowDown')
    await page.keyboard.press('Enter')
  }
  await switchTo('Smith & Sons #2')
  await page.getByRole('checkbox', { name: "Don't ask again" }).check()
  await page.getByRole('button', { name: 'Ok', exact: true }).click()
  await expect(page).toHaveTitle(/Smith & Sons #2/)
  await expect(account).toBeFocused()

  await switchTo('Riverside Dental 2999')
  await expect(page).toHaveTitle(/Riverside Dental 2999/)
  await expect(account).toBeFocused()
})
