import type { Page } from '@playwright/test'
import passwordResets from '../local-service/records/password-resets'
import { FeatureFlag } from '../renderer/core/analytics/feature-flags'
import { openSignedIn, signIn } from '../stage/signed-in-page'
import { expect, test } from './telemetry-fixtures'

const NEW_PASSWORD = 'correct horse battery'

async function setPassword(page: Page, password: string): Promise<void> {
  await page.locator('#password-input').fill(password)
  await page.locator('#confirm-password-input').fill(password)
  await page.locator('#confirm-password-input').press('Enter')
}

test('a forgotten password is reset with a link that works once', async ({ page, service }) => {
  await page.goto('/login')
  await page.getByRole('link', { name: 'Forgot your password?' }).click()
  await expect(page.locator('#email-input')).toBeFocused()
  await page.keyboard.type('anna@practice.example')
  service.faults.throttle(30)
  await page.keyboard.press('Enter')
  await expect(page.getByRole('alert')).toHaveText('Something went wrong. Please try again.')
  await page.keyboard.press('Enter')
  await expect(page.getByText('If an account exists for that email')).toBeVisible()

  const link = service.get(passwordResets).mails.at(-1)?.path ?? ''
  await page.goto(link)
  await setPassword(page, 'anna-anna-anna-anna')
  await expect(page.getByRole('alert')).toHaveText('The password is too similar to the username.')
  await setPassword(page, NEW_PASSWORD)
  await expect(page.getByRole('main').getByText('Password updated — please sign in')).toBeVisible()
  await expect(page).toHaveURL('/login')
  await signIn(page, service, 'anna')
  await expect(page).toHaveURL(/\/calls$/)
  expect(service.accounts.find('anna').password).toBe(NEW_PASSWORD)

  await page.goto(link)
  await setPassword(page, NEW_PASSWORD)
  await expect(page.getByRole('alert')).toHaveText('This link is invalid or has expired.')
})

test('with its feature flag on, the gateway resets passwords and explains why it rejects one', async ({
  context,
  service,
}) => {
  service.analytics.turnOn(FeatureFlag.PasswordResetCsEnabled)
  const page = await openSignedIn(context, service, 'mia')
  await page.waitForFunction(() => window.posthog?.isFeatureEnabled('password-reset-cs-enabled'))
  // Feature flags belong to the signed-in user, so the test navigates without reloading the page.
  await page.evaluate(() => {
    history.pushState(null, '', '/forgot-password')
    dispatchEvent(new PopStateEvent('popstate'))
  })
  await page.locator('#email-input').fill(' Mia@practice.example')
  service.faults.throttle(30, { route: 'POST /customers/v1/password-reset/request' })
  await page.keyboard.press('Enter')
  await expect(page.getByRole('alert')).toHaveText('Too many requests. Please try again later.')
  await page.keyboard.press('Enter')
  await expect(page.getByText('If an account exists for that email')).toBeVisible()

  const link = service.get(passwordResets).mails.at(-1)?.path ?? ''
  await page.goto(link)
  service.faults.throttle(30, { route: 'POST /customers/v1/password-reset/confirm' })
  await setPassword(page, NEW_PASSWORD)
  await expect(page.getByRole('alert')).toHaveText('Too many attempts. Please wait a moment and try again.')
  await setPassword(page, 'mia-mia-mia-mia-mia')
  await expect(page.getByRole('alert')).toHaveText([
    "Your password doesn't meet the requirements.",
    'The password is too similar to the username.',
  ])
  await setPassword(page, NEW_PASSWORD)
  await expect(page.getByRole('main').getByText('Password updated — please sign in')).toBeVisible()
  expect(service.accounts.find('mia').password).toBe(NEW_PASSWORD)

  await page.goto(link)
  await expect(page.getByRole('alert')).toHaveText('This link is invalid or has expired.')
  await page.getByRole('button', { name: 'Request a new link' }).click()
  await expect(page).toHaveURL('/forgot-password')
})
