import type { Page } from '@playwright/test'
import devices from '../local-service/records/devices'
import { signIn } from '../stage/signed-in-page'
import { findAccessibilityFaults } from './accessibility'
import { expect, test } from './fixtures'

const NIGHT_DESK = 102

const getParts = (page: Page) => {
  const admin = page.getByRole('dialog', { name: 'Admin' })
  const selectOption = async (field: string, option: string) => {
    await admin.getByRole('combobox', { name: field, exact: true }).press('Enter')
    await page.getByRole('option', { name: option, exact: true }).click()
  }
  return {
    admin,
    selectOption,
    combobox: (name: string) => admin.getByRole('combobox', { name, exact: true }),
    text: (name: string) => admin.getByRole('textbox', { name, exact: true }),
    handle: (row: number) => admin.getByRole('button', { name: `Move button ${row} by the arrow keys` }),
    getRow: (row: number) =>
      admin.getByRole('row').filter({ has: page.getByRole('button', { name: `Move button ${row} by` }) }),
    button: (name: string) => admin.getByRole('button', { name, exact: true }),
  }
}

test('the keys of a phone are edited and moved with the mouse and the keyboard, and an unknown function is kept', async ({
  page,
  service,
}) => {
  await page.goto(`/login?returnUrl=/admin/devices/${NIGHT_DESK}`)
  await signIn(page, service, 'grace')
  await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
  const { admin, selectOption, combobox, text, handle, getRow, button } = getParts(page)
  await expect(combobox('Function 2')).toHaveText('Gate')
  const saveErrors = admin.getByRole('alert').filter({ hasText: 'Cannot save yet' })
  await expect(saveErrors).toContainText('Assigned user is required.')
  await selectOption('Assigned User', 'Grace Okafor (grace)')
  await expect(saveErrors).toHaveCount(0)
  await expect(combobox('Value 1')).toContainText('1001')
  await selectOption('Function 4', 'Rollover')
  await selectOption('Function 4', 'Parking Lot')
  await expect(combobox('Value 4')).toHaveText('Parking Lot 1')
  await expect(text('Label 4')).toHaveValue('P1')

  await selectOption('Function 5', 'Line')
  const question = page.getByRole('dialog', { name: 'Multiple Line buttons detected' })
  await question.getByRole('button', { name: 'Cancel', exact: true }).click()
  await expect(combobox('Function 5')).toHaveText('Blank')
  await expect(text('Label 4')).toHaveValue('P1')

  // Selects functions with the keyboard alone.
  for (const row of [6, 7]) {
    await combobox(`Function ${row}`).focus()
    await page.keyboard.press('Enter')
    await page.keyboard.type('BLF')
    await page.keyboard.press('Enter')
    await expect(text(`Label ${row}`)).toHaveValue('Desk 2')
  }
  await expect(admin).toContainText('Several BLF / Presence buttons watch this extension.')
  await expect(saveErrors).toContainText('Fix the invalid button configuration before saving.')
  await expect(button('Save & Reboot')).toBeDisabled()
  expect(await findAccessibilityFaults(page)).toEqual([])
  await combobox('Value 7').focus()
  await page.keyboard.press('Enter')
  await page.keyboard.type('1005')
  await page.keyboard.press('Enter')
  await expect(text('Label 7')).toHaveValue('Desk 5')

  await handle(4).hover()
  await page.mouse.down()
  await handle(3).hover()
  await handle(2).hover()
  // The other rows have moved to make room.
  await expect(getRow(2)).not.toHaveCSS('transform', 'none')
  await page.mouse.up()
  await expect(text('Label 2')).toHaveValue('P1')
  // Escape cancels the drag and doesn't close the page.
  await handle(7).hover()
  await page.mouse.down()
  await handle(5).hover()
  await handle(4).hover()
  await expect(getRow(4)).not.toHaveCSS('transform', 'none')
  await page.keyboard.press('Escape')
  await page.mouse.up()
  await expect(text('Label 7')).toHaveValue('Desk 5')
  await handle(7).focus()
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('ArrowUp')
  await expect(text('Label 5')).toHaveValue('Desk 5')
  await expect(handle(5)).toBeFocused()

  await button('Save & Reboot').click()
  await expect(page.getByRole('status').filter({ hasText: 'Device updated and rebooting' })).toBeVisible()
  const { collection, restarts } = service.get(devices)
  expect(restarts).toEqual([{ ids: [NIGHT_DESK], isReboot: true }])
  const keys = collection.all.find(({ id }) => id === NIGHT_DESK)?.buttons ?? []
  expect(keys.map(key => [key.display_count, key.button_function, key.button_label].join(' '))).toEqual([
    '1 line Line 1',
    '2 parking_slot P1',
    '3 dtmf Gate',
    '5 presence Desk 5',
    '7 presence Desk 2',
  ])
  // All changes are saved, so no dialog asks about unsaved changes.
  await admin.getByRole('link', { name: 'Back to list' }).click()
  await expect(page).toHaveURL(/\/admin\/devices$/)
})

test('cloning a large phone to a smaller model creates one phone with the keys that fit', async ({
  page,
  service,
}) => {
  await page.goto('/login?returnUrl=/admin/devices')
  await signIn(page, service, 'grace')
  await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
  const { admin } = getParts(page)
  await admin.getByRole('textbox', { name: /^Search by name/ }).fill('switchboard')
  await admin.getByRole('button', { name: 'Row actions: Switchboard' }).press('Enter')
  await page.getByRole('menuitem', { name: 'Clone', exact: true }).click()
  const sheet = page.getByRole('dialog', { name: 'Clone device' })
  const address = sheet.getByRole('textbox', { name: /^MAC Address/ })
  await expect(sheet.getByRole('textbox', { name: /^Station Name/ })).toHaveValue('Grace Okafor - 1001')
  await sheet.getByRole('combobox', { name: /^Model/ }).click()
  await page.getByRole('option', { name: 'Desk 12', exact: true }).click()
  // This is the MAC address of the phone that is being cloned.
  await address.fill('00:15:65:00:00:65')
  await address.press('Enter')
  await expect(address).toHaveAccessibleErrorMessage(/in use|exists/)
  await expect(sheet.getByRole('button', { name: 'Clone device', exact: true })).toBeDisabled()
  expect(await findAccessibilityFaults(page)).toEqual([])
  await address.fill('02-15-65-00-00-65')
  await address.press('Enter')
  await address.press('Enter')
  await expect(page.getByRole('status').filter({ hasText: 'Device cloned' })).toBeVisible()
  await expect(sheet).toHaveCount(0)

  const copies = service
    .get(devices)
    .collection.all.filter(({ device_mac_address }) => device_mac_address === '021565000065')
  expect(copies).toMatchObject([{ device_model: 72, pages: 0, sidecar_enabled: false, wifi_enabled: false }])
  expect(copies[0]?.buttons.map(({ type, display_count }) => `${type} ${display_count}`)).toEqual(
    Array.from({ length: 12 }, (_, index) => `LineButton ${index + 1}`),
  )
})
