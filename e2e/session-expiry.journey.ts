import type { Page } from '@playwright/test'
import { expect, openSignedIn, signIn, test } from './fixtures'

const dialog = (page: Page) => page.getByRole('alertdialog', { name: 'Your session has expired' })

test('an expired session stops every request, and one sign-in brings both tabs back as they were', async ({
  context,
  service,
}) => {
  const first = await openSignedIn(context, service, 'anna')
  const second = await context.newPage()
  await second.goto('/calls')
  await expect(second.getByRole('button', { name: 'Voicemail, 4 new' })).toBeVisible()

  service.people.expireAccessToken('anna')
  service.people.expireRefreshToken('anna')
  await first.getByRole('button', { name: 'Voicemail, 4 new' }).click()
  await expect(dialog(first)).toBeVisible()
  // Whatever the second tab is in the middle of lives as long as its page.
  await second.evaluate(() => Object.assign(window, { isSamePage: true }))
  await second.getByRole('button', { name: 'Voicemail, 4 new' }).click()
  await expect(dialog(second)).toBeVisible()
  await first.keyboard.press('Escape')
  await expect(dialog(first)).toBeVisible()

  const dead = service.requests.findLast(request => request.token)?.token
  const sent = service.requests.length
  await first.getByRole('button', { name: 'Sign in again' }).click()
  await expect(first).toHaveURL(/\/login/)
  expect(service.requests.length).toBe(sent)
  await signIn(first, service, 'anna')
  await expect(dialog(second)).toBeHidden()
  expect(await second.evaluate(() => Reflect.get(window, 'isSamePage'))).toBe(true)
  expect(service.requests.slice(sent).some(request => request.token === dead)).toBe(false)
})
