import type { Page } from '@playwright/test'
import { signIn } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './fixtures'

test.use({ viewport: { width: 1400, height: 900 } })

const getParts = (page: Page) => {
  const admin = page.getByRole('dialog', { name: 'Admin' })
  const link = (name: string) => admin.getByRole('link', { name, exact: true })
  return {
    admin,
    link,
    row: (name: string) =>
      admin.getByRole('row').filter({ has: page.getByRole('link', { name, exact: true }) }),
    button: (name: string) => page.getByRole('button', { name, exact: true }),
    field: (name: string) => page.getByRole('combobox', { name, exact: true }),
    toast: (text: string) => page.getByRole('status').filter({ hasText: text }),
    selectOption: async (field: string, option: string) => {
      await page.getByRole('combobox', { name: field, exact: true }).fill(option)
      await page.getByRole('option', { name: option, exact: true }).click()
    },
  }
}

test('a group gets a second number and a member, and a group without members shows a warning', async ({
  page,
  service,
}) => {
  await page.goto('/login?returnUrl=/admin/messaging-groups')
  await signIn(page, service, 'grace')
  await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
  const { admin, link, row, button, field, toast, selectOption } = getParts(page)
  const warning = 'This group has no members. Customer messages may go unread.'
  await expect(row('Texts of clinic 1').getByRole('img', { name: warning })).toBeVisible()
  const members = row('Texts of clinic 3').locator('[data-column=members]')
  await expect(members).toHaveText('2')
  await expect(button('+ Create Group')).toHaveCount(0)
  expect(await findAccessibilityFaults(page)).toEqual([])
  expect(await findLowContrastTexts(page)).toEqual([])

  await link('Texts of clinic 3').press('Enter')
  for (const number of ['(213) 555-2400 (Clinic 2401)', '(213) 555-0006 (Clinic 7)']) {
    await button('Add SMS number').press('Enter')
    await expect(field('Associated SMS Numbers')).toBeFocused()
    await selectOption('Associated SMS Numbers', number)
    await button('Submit').press('Enter')
    await expect(button('Add SMS number')).toBeFocused()
  }
  await button('Remove SMS number: (213) 555-2400').press('Enter')
  await expect(button('Remove SMS number: (213) 555-0006')).toBeFocused()
  await expect(admin).toContainText('(213) 555-0006 (No campaign ID)')
  await expect(admin).toContainText('1 number(s) missing campaign ID')
  await expect(admin).toContainText('Unsaved changes')
  expect(await findAccessibilityFaults(page)).toEqual([])
  expect(await findLowContrastTexts(page)).toEqual([])
  await button('Update Message Group').press('Enter')
  await expect(toast('Message group updated')).toBeVisible()
  await expect(admin).not.toContainText('Unsaved changes')

  const search = admin.getByRole('textbox', { name: 'Search by name or extension...' })
  await search.fill('Desk 500')
  await button('Add member: Desk 500').press('Enter')
  await expect(admin.getByRole('heading', { name: 'Group Members (3)' })).toBeVisible()
  await expect(admin).toContainText('No members match your search.')
  await expect(search).toBeFocused()
  await button('Remove member: Desk 16').press('Enter')
  await expect(button('Remove member: Desk 17')).toBeFocused()
  await search.fill('desk 16')
  await button('Add member: Desk 16').press('Enter')
  await expect(admin.getByRole('heading', { name: 'Group Members (3)' })).toBeVisible()
  await button('← Back to list').press('Enter')
  await expect(members).toHaveText('3')

  await link('Texts of clinic 1').press('Enter')
  await expect(admin).toContainText(warning)
  await selectOption('Primary SMS number', 'Select primary SMS number')
  await button('Update Message Group').press('Enter')
  await expect(admin).toContainText('Please select a primary SMS number')
  expect(service.requests.filter(({ method }) => method === 'PATCH')).toHaveLength(1)
})

test('unsaved changes to a group survive an expired session, and are discarded when the PBX changes', async ({
  context,
  page,
  service,
}) => {
  await page.goto('/login?returnUrl=/admin/messaging-groups/103')
  await signIn(page, service, 'grace')
  await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
  const { admin, button, field, toast, selectOption } = getParts(page)
  const name = admin.getByRole('textbox', { name: 'Group Name' })
  await name.fill('Texts of clinic 4')
  await selectOption('Primary SMS number', '(213) 555-0006 (Clinic 7)')

  service.accounts.expireAccessToken('grace')
  service.accounts.expireRefreshToken('grace')
  await button('Update Message Group').press('Enter')
  const expired = page.getByRole('alertdialog', { name: 'Your session has expired' })
  await expect(expired).toBeVisible()
  const otherTab = await context.newPage()
  await otherTab.goto('/login')
  await signIn(otherTab, service, 'grace')
  await expect(expired).toBeHidden()
  // A page in the background doesn't finish its animations.
  await page.bringToFront()
  await expect(field('Primary SMS number')).toHaveValue('(213) 555-0006 (Clinic 7)')

  await button('Update Message Group').press('Enter')
  await expect(toast('There is already a group called "Texts of clinic 4".')).toBeVisible()
  await name.fill('Third clinic')
  await name.press('Enter')
  await expect(toast('Message group updated')).toBeVisible()

  await name.fill('Never saved')
  await admin.getByRole('button', { name: /^Switch PBX/ }).press('Enter')
  await page.getByRole('option', { name: 'Lakeside Laboratory' }).click()
  await button('Ok').click()
  await button('Discard changes').press('Enter')
  await expect(admin).toContainText('No message groups found')
  await page.goto('/admin/messaging-groups/103')
  await expect(admin).toContainText('Message group not found.')
})

test('staff create a group and delete it', async ({ page, service }) => {
  await page.goto('/login?returnUrl=/admin/messaging-groups')
  await signIn(page, service, 'sven')
  await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
  const { admin, link, row, button, toast, selectOption } = getParts(page)
  await button('+ Create Group').press('Enter')
  const form = page.getByRole('dialog', { name: 'Create Message Group' })
  await form.getByRole('textbox', { name: 'Group Name' }).fill('A group of its own')
  await page.keyboard.press('Enter')
  await expect(form).toContainText('Please select a primary SMS number')
  expect(await findAccessibilityFaults(page)).toEqual([])
  await selectOption('Primary SMS number', 'Clinic 7 - (213) 555-0006')
  await button('Create Group').press('Enter')
  await expect(toast('Message group created')).toBeVisible()
  await expect(row('A group of its own')).toContainText('(213) 555-0006')

  await admin.getByRole('textbox', { name: 'Search by name or phone number...' }).fill('555-0006')
  await expect(admin.getByRole('table').locator('[data-index]')).toHaveCount(1)
  await button('Actions for A group of its own').press('Enter')
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  const question = page.getByRole('alertdialog', { name: 'Delete message group' })
  await question.getByRole('button', { name: 'Delete' }).click()
  await expect(toast('"A group of its own" has been deleted.')).toBeVisible()
  await expect(link('A group of its own')).toHaveCount(0)
  await expect(admin).toContainText('No message groups matching "555-0006".')
})
