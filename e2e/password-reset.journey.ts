import type { Page } from '@playwright/test'
import { expect, signIn, test } from './fixtures'

const NEW_PASSWORD = 'correct horse battery'

async function choosePassword(page: Page, password: string): Promise<void> {
  await page.locator('#password-input').fill(password)
  await page.locator('#confirm-password-input').fill(password)
  await page.locator('#confirm-password-input').press('Enter')
}

test('a forgotten password is replaced by a link that counts once', async ({ page, service }) => {
  await page.goto('/login')
  await page.getByRole('link', { name: 'Forgot your password?' }).click()
  await page.keyboard.type('anna@practice.example')
  service.faults.throttle(30)
  await page.keyboard.press('Enter')
  await expect(page.getByRole('alert')).toHaveText('Something went wrong. Please try again.')
  await page.keyboard.press('Enter')
  await expect(page.getByText('If an account exists for that email')).toBeVisible()

  const link = service.passwordResets.mails.at(-1)?.path ?? ''
  await page.goto(link)
  await choosePassword(page, 'anna-anna-anna-anna')
  await expect(page.getByRole('alert')).toHaveText('The password is too similar to the username.')
  await choosePassword(page, NEW_PASSWORD)
  await expect(page.getByRole('main').getByText('Password updated — please sign in')).toBeVisible()
  await expect(page).toHaveURL('/login')
  await signIn(page, service, 'anna')
  await expect(page).toHaveURL(/\/calls$/)
  expect(service.people.find('anna').password).toBe(NEW_PASSWORD)

  await page.goto(link)
  await choosePassword(page, NEW_PASSWORD)
  await expect(page.getByRole('alert')).toHaveText('This link is invalid or has expired.')
})
