import type { Page } from '@playwright/test'
import extensionSettings from '../local-service/records/extension-settings'
import extensions from '../local-service/records/extensions'
import { CLINICS_PBX_ID, DENTAL_PBX_ID } from '../local-service/seed'
import type { LocalService } from '../local-service/service'
import { signIn } from '../stage/signed-in-page'
import { findAccessibilityFaults } from './accessibility'
import { expect, test } from './fixtures'

/** The lowest number that no voicemail box uses yet. */
const NEXT_BOX_NUMBER = '657'
const UPDATE = 'PATCH /app/v1/extensions/{id}/'

const getParts = (page: Page) => {
  const admin = page.getByRole('dialog', { name: 'Admin' })
  const combobox = (name: string) => admin.getByRole('combobox', { name, exact: true })
  return {
    admin,
    combobox,
    field: (name: string) => admin.getByRole('textbox', { name, exact: true }),
    toggle: (name: string) => admin.getByRole('switch', { name, exact: true }),
    button: (name: string) => admin.getByRole('button', { name, exact: true }),
    /** The link in the list of extensions, found by its number. */
    link: (number: string) => admin.getByRole('link', { name: number, exact: true }),
    add: async (tab: string, name: string) => {
      await admin.getByRole('tab', { name: tab, exact: true }).click()
      // Toasts of earlier steps may cover the button. They stay open while the pointer is over them.
      await page.mouse.move(0, 0)
      await admin.getByRole('button', { name: `Add ${name}` }).click()
    },
    toast: (text: string) => page.getByRole('status').filter({ hasText: text }),
    selectOption: async (name: string, option: string) => {
      await combobox(name).click()
      await page.getByRole('option', { name: option, exact: true }).click()
    },
  }
}

async function open(page: Page, service: LocalService, username: string, path: string, pbx?: string) {
  await page.goto(`/login?returnUrl=/admin/extensions/${path}`)
  await signIn(page, service, username)
  if (pbx) await page.getByRole('option', { name: pbx }).click()
}

const findExtension = (service: LocalService, pbxId: number, number: string) =>
  service.get(extensions).collection.all.filter(entry => entry.pbx_id === pbxId && entry.number === number)

test('a new line gets the next free number, and a failed first attempt creates no second line', async ({
  page,
  service,
}) => {
  await open(page, service, 'sven', 'line/new', 'Lakeside Clinics')
  const { field, combobox, button, toast, selectOption } = getParts(page)
  await expect(field('Number')).toHaveValue('2000')
  await button('Create Line').click()
  await expect(toast('Name, number, location, and assigned profile are required.')).toBeVisible()
  await expect(combobox('Location')).toBeFocused()
  expect(await findAccessibilityFaults(page, '[role=dialog]')).toEqual([])
  await selectOption('Location', 'Clinic 7')
  await selectOption('Assigned profile', 'Sula Reyes')
  await expect(field('Name')).toHaveValue('Sula Reyes')

  service.faults.respondWith(503, { route: UPDATE })
  await button('Save & Create Another').click()
  await expect(toast('Create failed')).toBeVisible()
  await expect(field('Number')).toHaveValue('2000')
  await button('Save & Create Another').click()
  await expect(toast('Line created')).toBeVisible()
  await expect(field('Name')).toBeFocused()
  await expect(field('Name')).toHaveValue('')
  await expect(field('Number')).toHaveValue('2001')
  expect(findExtension(service, CLINICS_PBX_ID, '2000')).toMatchObject([{ name: 'Sula Reyes', user_id: 35 }])

  // The name follows the user until the administrator enters another one.
  await selectOption('Assigned profile', 'Sula Reyes')
  await selectOption('Assigned profile', 'Sven Holm')
  await expect(field('Name')).toHaveValue('Sven Holm')
  await field('Name').fill('Front desk')
  await selectOption('Assigned profile', 'Sula Reyes')
  await expect(field('Name')).toHaveValue('Front desk')
})

test('every other kind of extension is validated, created and opened again', async ({ page, service }) => {
  await open(page, service, 'anna', 'ring-group/new')
  const { admin, field, combobox, toggle, button, link, add, toast, selectOption } = getParts(page)
  await expect(field('Number')).toHaveValue('201')
  await field('Number').fill('911')
  await button('Create Ring Group').click()
  await expect(toast('911 is reserved. Please select a different number.')).toBeVisible()
  await expect(field('Number')).toBeFocused()
  await field('Number').fill('201')
  await combobox('Ringback Audio').click()
  await expect(page.getByRole('option', { name: 'Offers of the season (no audio tracks)' })).toBeDisabled()
  await page.getByRole('option', { name: 'Waiting room' }).click()
  service.faults.loseResponse({ route: 'POST /app/v1/pbxes/{pbxId}/ring-groups/' })
  await button('Create Ring Group').click()
  await expect(toast('Ring group created')).toBeVisible()
  await link('201').click()
  await button('Add 1003 — Mia Hart').press('Enter')
  await button('Add 1001 — Anna Peeters').press('Enter')
  // A colleague changes the same ring group at the same time.
  for (const group of findExtension(service, DENTAL_PBX_ID, '201')) {
    Object.assign(group, { name: 'Evening', member_ids: [1004] })
  }
  await button('Update Ring Group').click()
  await expect(toast('Ring group updated')).toBeVisible()
  expect(findExtension(service, DENTAL_PBX_ID, '201')).toMatchObject([
    { name: 'Evening', member_ids: [1004, 1003, 1001] },
  ])

  await add('Call queues', 'Call Queue')
  await expect(combobox('Hold Music')).toHaveValue('Waiting room')
  await selectOption('Timeout destination', '1004 — Front desk')
  await field('Wrap-up time (seconds)').fill('')
  await expect(field('Number')).toHaveValue('301')
  await button('Create Call Queue').click()
  await expect(toast('Call queue created')).toBeVisible()
  await link('301').click()
  await expect(combobox('Timeout destination')).toHaveValue('1004 — Front desk')
  await expect(field('Wrap-up time (seconds)')).toHaveValue('')
  await expect(field('Busy delay time (seconds)')).toHaveValue('10')

  await link('Call queues').click()
  await add('Conference rooms', 'Conference Room')
  await expect(field('Moderator PIN')).toHaveValue(/^\d{4}$/)
  await field('Moderator PIN').fill('123')
  await expect(field('Number')).toHaveValue('401')
  await button('Create Conference Room').click()
  await expect(toast('Moderator PIN must be exactly 4 digits.')).toBeVisible()
  await expect(admin).toContainText('Hold Music is required.')
  await field('Moderator PIN').fill('1234')
  await selectOption('Hold Music', 'Jazz')
  await button('Create Conference Room').click()
  await expect(toast('Conference room created')).toBeVisible()
  await link('401').click()
  await expect(field('Moderator PIN')).toHaveValue('1234')
  await expect(toggle('User PIN required')).toBeDisabled()
})

test('a virtual fax and a shared voicemail box are assigned to their groups, even after a failed request', async ({
  page,
  service,
}) => {
  await open(page, service, 'anna', 'virtual-fax/new')
  const { admin, field, toggle, button, link, add, toast, selectOption } = getParts(page)
  await expect(field('Number')).toHaveValue('503')
  await field('Receiving email destination').fill('fax@practice.example, desk@practice.example')
  await button('Create Virtual Fax').click()
  await expect(toast('Incorrect email formatting.')).toBeVisible()
  await field('Receiving email destination').fill('fax@practice.example,desk@practice.example')
  await button('Add Front desk').click()
  service.faults.respondWith(503, { route: 'PUT /app/v1/extensions/{id}/user-groups/' })
  await button('Create Virtual Fax').click()
  await expect(toast('Create failed')).toBeVisible()
  await button('Create Virtual Fax').click()
  await expect(toast('Virtual fax created')).toBeVisible()
  expect(findExtension(service, DENTAL_PBX_ID, '503')).toHaveLength(1)

  await link('503').click()
  await expect(button('Remove Everyone')).toBeVisible()
  await expect(button('Remove Front desk')).toBeVisible()
  await toggle('Secure Fax').click()
  await selectOption('Link expires in', '7 days')
  await field('Change password (optional)').fill('short')
  await button('Update Virtual Fax').click()
  await expect(toast('Secure fax password must be at least 8 characters.')).toBeVisible()
  await expect(admin).toContainText('Passwords do not match.')

  await field('Change password (optional)').fill('')
  await button('Update Virtual Fax').click()
  await expect(toast('Virtual fax updated')).toBeVisible()

  await add('Shared Voicemail', 'Shared Voicemail Box')
  await expect(field('Voicemail password')).toHaveValue(/^\d{4}$/)
  await field('Voicemail password').fill('123')
  await toggle('Send email notifications').click()
  await button('Create Shared Voicemail').click()
  await expect(toast('Please review required fields and try again.')).toBeVisible()
  await expect(field('Voicemail password')).toHaveAccessibleErrorMessage('Enter 4 to 20 digits.')
  await field('Voicemail password').fill('1234')
  await field('Message email address').fill('desk@practice.example')
  await button('Add Management').click()
  await button('Create Shared Voicemail').click()
  await expect(toast('Shared voicemail created')).toBeVisible()
  await link(NEXT_BOX_NUMBER).click()
  await expect(button('Remove Management')).toBeVisible()
  await expect(field('Message email address')).toHaveValue('desk@practice.example')
})

test('resending a secure fax link first saves the form', async ({ page, service }) => {
  await open(page, service, 'anna', 'virtual-fax/1012')
  const { field, button, toast } = getParts(page)
  await field('Name').fill('Fax at the door')
  service.faults.respondWith(503, { route: UPDATE })
  await button('Resend secure fax link').click()
  await expect(toast('Failed to save before resending')).toBeVisible()
  expect(service.get(extensionSettings).resentFaxLinks).toEqual([])
  await button('Resend secure fax link').click()
  await expect(toast('Secure fax link resent')).toBeVisible()
  await field('Receiving email destination').fill('desk@practice.example')
  await expect(field('Name')).toHaveValue('Fax at the door')
  expect(findExtension(service, DENTAL_PBX_ID, '500')).toMatchObject([{ name: 'Fax at the door' }])
})

test('the form of a line reports one error after the other, and resetting the SIP secret keeps unsaved changes', async ({
  page,
  service,
}) => {
  await open(page, service, 'sven', 'line/1220', 'Lakeside Laboratory')
  const { admin, field, combobox, toggle, button, toast, selectOption } = getParts(page)
  const save = button('Save changes')
  await selectOption('Location', 'Basement')
  await selectOption('Find Me Mode', 'On')
  await save.click()
  await expect(toast('A Find Me Number must be given if Find Me is On.')).toBeVisible()
  await expect(field('Find Me Number')).toBeFocused()
  await page.keyboard.type('+1 202-555-0147')
  if (!(await toggle('Voicemail enabled').isChecked())) await toggle('Voicemail enabled').click()
  await toggle('Send email notifications').click()
  await field('Message email address').fill('a@practice.example b@practice.example')
  await page.keyboard.press('Enter')
  await expect(toast('Separate multiple addresses with commas.')).toBeVisible()
  await field('Message email address').fill('a@practice.example')
  await save.click()
  await expect(toast('This PBX has no phone numbers configured.')).toBeVisible()
  await expect(combobox('Outbound caller ID')).toBeDisabled()

  await button('Show details').click()
  const secret = service.get(extensions).collection.all.find(({ id }) => id === 1220)?.sip_password ?? '?'
  await expect(admin).toContainText(secret)
  await button('Reset').click()
  await expect(toast('SIP secret reset')).toBeVisible()
  await expect(admin).not.toContainText(secret)
  await expect(field('Find Me Number')).toHaveValue('+1 202-555-0147')
  await expect(field('Message email address')).toHaveValue('a@practice.example')

  await page.goto('/admin/extensions/line/10002')
  await expect(admin).toContainText('This extension does not belong to the selected PBX.')
  await expect(admin.getByRole('link', { name: '← Back to Lines' })).toBeVisible()
})
