import type { Page } from '@playwright/test'
import locations from '../local-service/records/locations'
import phoneNumbers from '../local-service/records/phone-numbers'
import { signIn } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './fixtures'

const EMERGENCIES = 2

const getParts = (page: Page) => {
  const admin = page.getByRole('dialog', { name: 'Admin' })
  const row = (name: string) => admin.getByRole('table').locator('[data-index]').filter({ hasText: name })
  return {
    admin,
    row,
    edit: (name: string) => admin.getByRole('button', { name: `Edit: ${name}`, exact: true }).press('Enter'),
    remove: async (name: string) => {
      await admin.getByRole('button', { name: `Delete: ${name}`, exact: true }).press('Enter')
      const question = page.getByRole('alertdialog', { name: 'Delete Location' })
      await expect(question).toContainText(`"${name}"`)
      await expect(question.getByRole('button', { name: 'Cancel' })).toBeFocused()
      await question.getByRole('button', { name: 'Delete', exact: true }).click()
      return question
    },
    toast: (text: string) => page.getByRole('status').filter({ hasText: text }),
  }
}

test('a new location shows its emergency address, and takes over the extensions of a deleted location', async ({
  page,
  service,
}) => {
  const free = service.get(phoneNumbers).collection.all.find(({ number }) => number === '+12025550102')
  const address = {
    address: '3 Harbor Street',
    address_2: '',
    city: 'Washington',
    state: '',
    postal_code: '',
  }
  Object.assign(free ?? {}, { e911_information: address })
  await page.goto('/login?returnUrl=/admin/locations')
  await signIn(page, service, 'anna')
  const { admin, row, remove, toast } = getParts(page)
  await expect(row('Annex')).toContainText('No E911 number assigned')

  await admin.getByRole('button', { name: 'Add Location' }).press('Enter')
  const form = page.getByRole('dialog', { name: 'Add Location' })
  const name = form.getByRole('textbox', { name: 'Name' })
  await expect(name).toBeFocused()
  await page.keyboard.type('  ')
  await page.keyboard.press('Enter')
  await expect(name).toHaveAccessibleErrorMessage('Name is required')
  await page.keyboard.type('Harbor Street ')
  await form.getByRole('combobox', { name: 'E911 Phone Number' }).press('ArrowDown')
  await page.getByRole('option', { name: '(202) 555-0102' }).click()
  service.faults.respondWith(500, { route: 'POST /app/v1/locations/' })
  await name.press('Enter')
  await expect(toast('Failed to create location.')).toBeVisible()
  await name.press('Enter')
  await expect(toast('Location created.')).toBeVisible()
  await expect(row('Harbor Street')).toContainText('(202) 555-0102')
  await expect(row('Harbor Street')).toContainText('3 Harbor Street, Washington')

  await expect(row('Main Office').locator('[data-column=extensions]')).toHaveText('3')
  const question = await remove('Main Office')
  await expect(question.getByRole('combobox', { name: /^3 extensions are assigned/ })).toBeFocused()
  await page.keyboard.type('harbor')
  await expect(page.getByRole('option', { name: 'Harbor Street' })).toBeVisible()
  await page.keyboard.press('Enter')
  await question.getByRole('button', { name: 'Reassign and Delete' }).press('Enter')
  await expect(toast('Location deleted.')).toBeVisible()
  await expect(row('Main Office')).toHaveCount(0)
  await expect(row('Harbor Street').locator('[data-column=extensions]')).toHaveText('3')

  expect(await findAccessibilityFaults(page, '[role=dialog]')).toEqual([])
  expect(await findLowContrastTexts(page, '[role=dialog]')).toEqual([])
})

test('a renamed location keeps its emergency number or has none, and the last location cannot be deleted', async ({
  page,
  service,
}) => {
  const endOutage = service.faults.respondWith(503, { route: 'GET /app/v1/locations/', times: Infinity })
  await page.goto('/login?returnUrl=/admin/locations')
  await signIn(page, service, 'anna')
  const { admin, row, edit, remove, toast } = getParts(page)
  await expect(admin).toContainText('Failed to load locations.', { timeout: 30_000 })
  endOutage()
  await admin.getByRole('button', { name: 'Try again' }).press('Enter')

  await edit('Annex')
  const form = page.getByRole('dialog', { name: 'Edit Location' })
  const number = form.getByRole('combobox', { name: 'E911 Phone Number' })
  await expect(number).toHaveValue('')
  await form.getByRole('textbox', { name: 'Name' }).fill('Garden House')
  await form.getByRole('button', { name: 'Update Location' }).press('Enter')
  await expect(toast('Location updated.')).toBeVisible()
  await expect(row('Garden House')).toContainText('No E911 number assigned')
  await edit('Main Office')
  await expect(number).toHaveValue(/555-0101/)
  await form.getByRole('textbox', { name: 'Name' }).fill('Old Town')
  // Another administrator changes the phone number of this location at the same time.
  const office = service.get(locations).collection.all.find(({ name }) => name === 'Main Office')
  if (office) office.phone_number_id = EMERGENCIES
  await form.getByRole('button', { name: 'Update Location' }).press('Enter')
  await expect(row('Old Town')).toContainText('555-0102')

  const question = await remove('Garden House')
  await question.getByRole('combobox', { name: /^1 extension is assigned/ }).press('ArrowDown')
  await page.getByRole('option', { name: 'Old Town' }).click()
  await question.getByRole('button', { name: 'Reassign and Delete' }).press('Enter')
  await expect(question).toHaveCount(0)
  await expect(row('Garden House')).toHaveCount(0)
  await remove('Old Town')
  await expect(question.getByRole('alert')).toContainText('There are no other locations on this PBX.')
  await expect(question.getByRole('button', { name: 'Reassign and Delete' })).toBeDisabled()
})
