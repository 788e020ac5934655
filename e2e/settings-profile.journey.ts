import type { Page } from '@playwright/test'
import { openSignedIn } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './fixtures'

const nameButton = (page: Page, name: string) => page.getByRole('banner').getByRole('button', { name })

test('a new name appears everywhere at once, and a failed save keeps the form for another attempt', async ({
  context,
  service,
}) => {
  const page = await openSignedIn(context, service, 'anna', '/settings')
  const edit = page.getByRole('button', { name: 'Edit profile' })
  await edit.press('Enter')
  const form = page.getByRole('dialog', { name: 'Edit My Profile' })
  const firstName = form.getByRole('textbox', { name: 'First Name' })
  await expect(firstName).toBeFocused()
  await page.keyboard.type(' élodie ')
  service.faults.respondWith(503, { route: 'PATCH /app/v2/users/{id}/' })
  await page.keyboard.press('Enter')
  await expect(page.getByRole('status').filter({ hasText: 'Failed to update profile.' })).toBeVisible()
  await expect(firstName).toHaveValue(' élodie ')

  // The request for the updated user fails, but the page shows the saved name all the same.
  service.faults.respondWith(503, { route: 'GET /app/v2/users/{id}/' })
  const requestCount = service.requests.length
  await form.getByRole('button', { name: 'Update Profile' }).dblclick()
  await expect(form).toBeHidden()
  expect(service.requests.slice(requestCount).filter(({ method }) => method === 'PATCH')).toHaveLength(1)
  await expect(edit).toBeFocused()
  await expect(edit).toContainText('ÉP')
  await expect(page.locator('#my-profile')).toContainText('élodie Peeters')
  await expect(nameButton(page, 'Élodie Peeters')).toBeVisible()
  await page.reload()
  await expect(nameButton(page, 'Élodie Peeters')).toBeVisible()
})

test('leaving a half-written name asks for confirmation', async ({ context, service }) => {
  const page = await openSignedIn(context, service, 'anna')
  await page.getByRole('button', { name: 'Settings' }).click()
  await page.getByRole('button', { name: 'Edit profile' }).click()
  const firstName = page.getByRole('textbox', { name: 'First Name' })
  await firstName.fill('Zoë')
  const question = page.getByRole('alertdialog', { name: 'Unsaved changes' })
  const leaveActions = [() => page.keyboard.press('Escape'), () => page.goBack()]
  for (const leavePage of leaveActions) {
    await leavePage()
    await expect(question.getByRole('button', { name: 'Stay on page' })).toBeFocused()
    await page.keyboard.press('Enter')
    await expect(question).toBeHidden()
    await expect(firstName).toHaveValue('Zoë')
  }
  await page.goBack()
  await question.getByRole('button', { name: 'Discard changes' }).click()
  await expect(page).toHaveURL(/\/calls/)
})

test('a new language applies to every tab at once, but only after its texts have loaded', async ({
  context,
  service,
}) => {
  const page = await openSignedIn(context, service, 'anna', '/settings/profile#language')
  const otherTab = await context.newPage()
  await otherTab.goto(`${service.webUrl}/faxes`)
  const selectLanguage = async (button: RegExp, language: RegExp) => {
    await page.locator('#language').getByRole('button', { name: button }).press('Enter')
    await page.getByRole('option', { name: language }).click()
  }
  await context.setOffline(true)
  await selectLanguage(/Select Language/, /^Spanish$/)
  await expect(page.getByRole('status')).toBeVisible()
  await context.setOffline(false)
  await selectLanguage(/Select Language/, /^Spanish$/)
  for (const tab of [page, otherTab]) {
    await expect(tab.locator('html')).toHaveAttribute('lang', 'es')
    await expect(tab.getByRole('button', { name: 'Llamadas', exact: true })).toBeVisible()
  }
  await page.route(/\/assets\/ko-/, route => route.abort())
  await selectLanguage(/Seleccionar/, /Coreano/)
  await expect(page.getByRole('status').filter({ hasText: 'Algo salió mal' })).toBeVisible()
  await expect(page.locator('#language p')).toHaveText('Español')

  await selectLanguage(/Seleccionar/, /^Detectar/)
  for (const tab of [page, otherTab]) await expect(tab.locator('html')).toHaveAttribute('lang', 'en-US')
})

test('the profile settings are accessible in both color modes and in a narrow window', async ({
  context,
  service,
}) => {
  const page = await openSignedIn(context, service, 'anna')
  await page.setViewportSize({ width: 480, height: 800 })
  await page.goto('/settings')
  await page.getByRole('link', { name: 'Profile', exact: true }).click()
  const section = page.locator('main')
  for (const mode of ['Dark', 'Light']) {
    await section.getByRole('button', { name: /^Dark Mode/ }).click()
    await page.getByRole('option', { name: mode, exact: true }).click()
    expect(await findLowContrastTexts(page, 'main')).toEqual([])
  }
  expect(await findAccessibilityFaults(page, 'main')).toEqual([])
  await section.getByRole('button', { name: 'Edit profile' }).click()
  expect(await findAccessibilityFaults(page, '[role=dialog]')).toEqual([])
})
