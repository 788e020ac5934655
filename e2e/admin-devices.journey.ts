import type { Page } from '@playwright/test'
import devices from '../local-service/records/devices'
import { signIn } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './fixtures'

const getParts = (page: Page) => {
  const admin = page.getByRole('dialog', { name: 'Admin' })
  const listbox = page.getByRole('listbox')
  return {
    admin,
    search: admin.getByRole('textbox', { name: 'Search by name, user, extension, or MAC...' }),
    rows: admin.getByRole('table').locator('[data-index]'),
    row: (name: string) =>
      admin
        .locator('[data-index]')
        .filter({ has: page.getByRole('link', { name: `Edit ${name}`, exact: true }) }),
    link: (name: string) => admin.getByRole('link', { name: `Edit ${name}`, exact: true }),
    button: (name: string | RegExp) => admin.getByRole('button', { name, exact: true }),
    checkbox: (name: string) => admin.getByRole('checkbox', { name, exact: true }),
    item: (name: string | RegExp) => page.getByRole('menuitem', { name, exact: true }),
    sheet: (name: string) => page.getByRole('dialog', { name, exact: true }),
    toast: (text: string) => page.getByRole('status').filter({ hasText: text }),
    selectOption: async (field: string, option: string) => {
      await page.getByRole('combobox', { name: field, exact: true }).click()
      await listbox.getByRole('option', { name: option, exact: true }).click()
    },
  }
}

test('phones are found by MAC address and make, and a firmware update of 100 phones reports the one that failed', async ({
  page,
  service,
}) => {
  await page.goto('/login?returnUrl=/admin/devices')
  await signIn(page, service, 'sven')
  await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
  const { admin, search, rows, row, link, button, checkbox, item, sheet, toast, selectOption } =
    getParts(page)
  await expect(admin).toContainText('(600 total)')
  // The last columns are reached by scrolling, while the row actions always stay in view.
  const configuration = admin.getByRole('columnheader', { name: 'Configuration' })
  await expect(configuration).not.toBeInViewport()
  await expect(button('Row actions: Switchboard')).toBeInViewport({ ratio: 1 })
  await link('Switchboard').hover()
  await page.mouse.wheel(900, 0)
  await expect(configuration).toBeInViewport()

  await search.fill('00:15:65:00:00:6b')
  await expect(rows).toHaveCount(1)
  await expect(link('Desk 7')).toBeVisible()
  await search.fill('')

  await button('Toggle filters').click()
  await selectOption('Make', 'Orvane')
  await selectOption('Warranty', 'Expired')
  await page.getByRole('button', { name: 'Apply' }).click()
  await expect(admin).not.toContainText('(600 total)')
  await expect(rows.filter({ hasText: /Desk (4|12)/ }).first()).toContainText('Expired')
  await expect(rows.filter({ hasText: 'In warranty' })).toHaveCount(0)
  await button('Toggle filters').click()
  await page.getByRole('button', { name: 'Clear filters' }).click()

  const phones = service.get(devices)
  phones.rejectChangesOf('Desk 7')
  await admin.getByLabel('Results per page:').selectOption('100')
  await expect(admin.getByRole('table')).toHaveAttribute('aria-rowcount', '101')
  await checkbox('Select all devices').check()
  await button('Actions (100 selected)').click()
  await item('Set desired firmware (100)').click()
  const dialog = sheet('Set desired firmware version')
  await dialog.getByRole('textbox').fill(' 5.0 ')
  await page.keyboard.press('Enter')
  await expect(toast('Failed to set firmware for 1 device(s)')).toBeVisible({ timeout: 20_000 })
  expect(phones.collection.all.filter(phone => phone.desired_firmware_version === '5.0')).toHaveLength(99)
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(rows.first()).toContainText('(desired: 5.0)')
  await expect(row('Desk 7')).not.toContainText('desired')
})

test('an administrator edits several phones at once, reboots all phones and deletes one', async ({
  page,
  service,
}) => {
  await page.goto('/login?returnUrl=/admin/devices')
  await signIn(page, service, 'sven')
  await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
  const { admin, row, link, button, checkbox, item, sheet, toast, selectOption } = getParts(page)
  const phones = service.get(devices)
  const find = (name: string) => phones.collection.all.find(phone => phone.station_label === name)

  await checkbox('Select Night desk').check()
  await checkbox('Select Old reception').check()
  await button('Actions (2 selected)').press('Enter')
  await item('Mass Edit (2)').press('Enter')
  const edit = sheet('Mass Edit Devices')
  const save = edit.getByRole('button', { name: 'Save 2 devices' })
  await expect(save).toBeDisabled()
  await selectOption('Transport', 'TCP')
  await expect(edit.getByText(/requires a primary server group host/).first()).toBeInViewport()
  await selectOption('Server Group Host', 'Secondary')
  await expect(edit).toContainText('(TCP) is not compatible with a secondary server group host.')
  await expect(save).toBeDisabled()
  await selectOption('Server Group Host', 'Primary')
  service.faults.respondWith(503, {
    route: 'POST /app/v1/pbxes/{pbxId}/devices/bulk-reload-config-and-reboot/',
  })
  await edit.getByRole('button', { name: 'Save & Reboot' }).click()
  await expect(toast('Devices updated with warning')).toContainText('but reboot request failed')
  await expect(edit).toHaveCount(0)
  await expect(row('Night desk')).toContainText('TCP')
  expect([find('Night desk')?.jitter, find('Call station')?.transport]).toEqual(['normal', 'UDP'])

  await button('Actions').click()
  await item('Rebuild & Reboot').click()
  const question = page.getByRole('alertdialog', { name: 'Rebuild and reboot all devices?' })
  expect(phones.restarts).toEqual([])
  await question.getByRole('button', { name: 'Rebuild & reboot' }).click()
  await expect(toast('All devices are being rebuilt and rebooted.')).toBeVisible()
  expect(phones.restarts).toMatchObject([{ isReboot: true }])

  const deletion = page.getByRole('alertdialog', { name: 'Delete device' })
  await checkbox('Select Night desk').check()
  await button('Row actions: Night desk').press('Enter')
  await item('Delete').click()
  service.faults.respondWith(500, { route: 'DELETE /app/v1/pbxes/{pbxId}/devices/{id}/' })
  await deletion.getByRole('button', { name: 'Delete' }).click()
  await expect(toast('Delete failed')).toBeVisible()
  await expect(page.locator('[data-index]', { hasText: 'Night desk' })).toBeVisible()
  await deletion.getByRole('button', { name: 'Delete' }).click()
  await expect(toast('Device deleted')).toBeVisible()
  await expect(link('Night desk')).toHaveCount(0)
  await expect(admin).toContainText('(599 total)')
  await expect(button('Actions')).toBeVisible()
  await expect(checkbox('Select Old reception')).toBeFocused()
})

test('an administrator can reload the phones after an outage, and sees only the actions that the role permits', async ({
  page,
  service,
}) => {
  await page.goto('/login?returnUrl=/admin/devices')
  const endOutage = service.faults.respondWith(503, {
    route: 'GET /app/v1/pbxes/{pbxId}/devices/',
    times: Infinity,
  })
  await signIn(page, service, 'grace')
  await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
  const { admin, button, checkbox, item, link } = getParts(page)
  await expect(button('Try again')).toBeVisible({ timeout: 30_000 })
  await expect(admin).not.toContainText('No devices')
  endOutage()
  await button('Try again').press('Enter')
  await expect(link('Switchboard')).toBeVisible()
  await expect(button('Add device')).toHaveCount(0)
  await expect(button('Actions')).toBeDisabled()
  await checkbox('Select Switchboard').check()
  await button('Actions (1 selected)').click()
  await expect(page.getByRole('menuitem')).toHaveText(['Mass Edit (1)'])
  expect(await findAccessibilityFaults(page, '[role=dialog]')).toEqual([])
  expect(await findLowContrastTexts(page, '[role=dialog]')).toEqual([])
  await item('Mass Edit (1)').click()
  expect(await findAccessibilityFaults(page, '[role=dialog]')).toEqual([])

  await page.keyboard.press('Escape')

  // Selected phones are deselected when the PBX changes.
  await admin.getByRole('button', { name: 'Lakeside Clinics' }).click()
  await page.getByRole('option', { name: 'Lakeside Laboratory' }).click()
  await page.getByRole('button', { name: 'Ok', exact: true }).click()
  await expect(link('Laboratory desk')).toBeVisible()
  await expect(button('Actions')).toBeVisible()

  // Users without the permission can't open the form by its address either.
  await page.goto('/admin/extensions/line/new')
  await expect(page).toHaveURL('/admin/extensions?view=lines')
})
