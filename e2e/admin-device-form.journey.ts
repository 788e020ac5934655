import type { Page } from '@playwright/test'
import devices from '../local-service/records/devices'
import extensions from '../local-service/records/extensions'
import type { LocalService } from '../local-service/service'
import { signIn } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './fixtures'

const SWITCHBOARD = 101

const getParts = (page: Page) => {
  const admin = page.getByRole('dialog', { name: 'Admin' })
  const box = (name: string) => admin.getByRole('combobox', { name, exact: true })
  return {
    admin,
    box,
    field: (name: string) => admin.getByRole('textbox', { name, exact: true }),
    button: (name: string) => admin.getByRole('button', { name, exact: true }),
    toast: (text: string) => page.getByRole('status').filter({ hasText: text }),
    selectOption: async (name: string, option: string) => {
      await box(name).click()
      await page.getByRole('option', { name: option }).first().click()
    },
  }
}

const open = async (page: Page, service: LocalService, username: string, address: string) => {
  await page.goto(`${service.webUrl}/login?returnUrl=/admin/${address}`)
  await signIn(page, service, username)
  await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
}

test('an administrator creates a line and then a phone for a new user, with the station name filled in', async ({
  page,
  service,
}) => {
  await open(page, service, 'sven', 'devices/new')
  const { admin, box, field, button, toast, selectOption } = getParts(page)
  // The list of extensions has loaded before the test creates a new line.
  await expect(box('Primary Line Extension')).toContainText('None')
  await admin.getByRole('link', { name: 'Extensions' }).click()
  await button('Add Line').click()
  await expect(field('Number')).toHaveValue('2000')
  await selectOption('Location', 'Clinic 7')
  await selectOption('Assigned profile', 'Sula Reyes')
  await button('Create Line').click()
  await expect(toast('Line created')).toBeVisible()

  await admin.getByRole('link', { name: 'Devices' }).click()
  await button('Add device').click()
  await expect(field('Station Name')).toBeDisabled()
  await selectOption('Model', 'Desk 4')
  await button('Generate random MAC address').click()
  await selectOption('Assigned User', 'Sula Reyes')
  await expect(box('Primary Line Extension')).toContainText('2000 — Sula Reyes')
  await expect(field('Station Name')).toHaveValue('Sula Reyes - 2000')
  await expect(box('Directory')).toContainText('Everybody')
  expect(await findAccessibilityFaults(page, '[role=dialog]')).toEqual([])
  expect(await findLowContrastTexts(page, '[role=dialog]')).toEqual([])

  await field('Station Name').fill('Sula')
  await page.keyboard.press('Enter')
  await expect(toast('Device created')).toBeVisible()
  await admin.getByRole('textbox', { name: /^Search/ }).fill('Sula')
  await expect(admin.getByRole('link', { name: 'Edit Sula', exact: true })).toBeVisible()
  const device = service.get(devices).collection.all.at(-1)
  expect(device).toMatchObject({ user_id: 35, device_model: 71, time_zone: 'Pacific Time (US & Canada)' })
  const line = service
    .get(extensions)
    .collection.all.find(({ number, user_id }) => number === '2000' && user_id === 35)
  expect(device?.buttons.map(({ extension }) => extension)).toEqual(Array(4).fill(line?.id))
})

test('unsaved changes to a phone survive a refetch, an outage and an expired session, and are saved once', async ({
  context,
  service,
}) => {
  const records = service.get(devices)
  const page = await context.newPage()
  await page.clock.install()
  await open(page, service, 'grace', `devices/${SWITCHBOARD}`)
  const { admin, field, button, toast } = getParts(page)
  await field('Station Name').fill('Welcome desk')
  await field('Label 5').first().fill('Ward')

  // The phone contacts the service, and the page refetches its data when it becomes visible.
  records.checkIn('Switchboard')
  const previousAddress = await field('Last Provisioned From').inputValue()
  await page.clock.fastForward('02:00')
  await page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange', { bubbles: true })))
  await expect(field('Last Provisioned From')).not.toHaveValue(previousAddress)
  await expect(field('Station Name')).toHaveValue('Welcome desk')

  await context.setOffline(true)
  await button('Save').press('Enter')
  await expect(toast('Failed to update device')).toBeVisible()
  await context.setOffline(false)

  const dialog = page.getByRole('alertdialog', { name: 'Your session has expired' })
  service.accounts.expireAccessToken('grace')
  service.accounts.expireRefreshToken('grace')
  await button('Save').press('Enter')
  await expect(dialog).toBeVisible()
  service.faults.respondWith(500, { route: 'POST /app/v1/pbxes/{pbxId}/devices/bulk-reload-config/' })
  const otherTab = await context.newPage()
  await otherTab.goto(`${service.webUrl}/login`)
  await signIn(otherTab, service, 'grace')
  // A page in the background doesn't finish its animations.
  await page.bringToFront()
  await expect(dialog).toBeHidden()
  // If the expired session has stopped the first request of the save, the user has to press the button again.
  const warning = toast('Device updated with warning')
  const hasContinued = await warning.waitFor({ timeout: 10_000 }).then(
    () => true,
    () => false,
  )
  if (!hasContinued) await button('Save').press('Enter')
  await expect(warning).toContainText('config reload request failed')
  await expect(field('Station Name')).toHaveValue('Welcome desk')
  await expect(field('Label 5').first()).toHaveValue('Ward')
  const path = new RegExp(`/devices/${SWITCHBOARD}/$`)
  const saved = service.requests.filter(({ method, path: requestPath, status }) => {
    return method === 'PATCH' && path.test(requestPath) && status === 200
  })
  expect(saved).toHaveLength(1)
  const device = records.collection.all.find(({ id }) => id === SWITCHBOARD)
  expect(device).toMatchObject({ station_label: 'Welcome desk', pages: 3 })
  expect(device?.buttons).toHaveLength(87)
  await admin.getByRole('link', { name: 'Back to list' }).click()
  await expect(page).toHaveURL(/\/admin\/devices$/)
})
