import type { Page } from '@playwright/test'
import staffPbxSettings from '../local-service/records/staff-pbx-settings'
import systemSettings from '../local-service/records/system-settings'
import { CLINICS_PBX_ID, DENTAL_PBX_ID } from '../local-service/seed'
import { signIn } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './fixtures'

const getParts = (page: Page) => {
  const admin = page.getByRole('dialog', { name: 'Admin' })
  return {
    admin,
    tab: (name: string) => admin.getByRole('tab', { name, exact: true }),
    field: (name: string) => admin.getByRole('combobox', { name, exact: true }),
    text: (name: string) => admin.getByRole('textbox', { name, exact: true }),
    button: (name: string) => admin.getByRole('button', { name, exact: true }),
    option: (name: string | RegExp) => page.getByRole('option', { name }),
    toast: (text: string) => page.getByRole('status').filter({ hasText: text }),
  }
}

test('the settings of a PBX are saved one tab at a time, and reports use the new time zone at once', async ({
  page,
  service,
}) => {
  const settings = service.get(systemSettings).settingsOf(DENTAL_PBX_ID)
  // This extension has been deleted.
  settings.alert_911 = 'former-desk'
  await page.goto('/login?returnUrl=/reporting/inbound-answer-rate')
  await signIn(page, service, 'anna')
  await page.getByRole('navigation').getByRole('button', { name: 'Admin' }).click()
  const { admin, tab, field, text, button, option, toast } = getParts(page)
  await admin.getByRole('link', { name: 'System Settings' }).click()

  await tab('Defaults').click()
  await expect(field('Emergency Alert')).toHaveAccessibleErrorMessage('The selected item no longer exists.')
  await text('Emergency Name').fill('Front desk')
  await tab('General').click()
  await field('Default Time Zone').fill('los_angeles')
  await option('Pacific Time (Los Angeles)').click()
  await text('Call Park Timeout (seconds)').fill('5000')
  await button('Save Changes').click()
  const question = page.getByRole('dialog', { name: 'Confirm Call Park Timeout' })
  await expect(question).toContainText('for 30 minutes')
  await question.getByRole('button', { name: 'Continue' }).click()
  await expect(toast('Settings saved successfully')).toBeVisible()
  await expect(text('Call Park Timeout (seconds)')).toHaveValue('1800')
  await expect(button('Save Changes')).toBeDisabled()
  expect(settings).toMatchObject({ default_time_zone: 'America/Los_Angeles', call_park_timeout: '1800' })

  // Changes in another tab of the form are kept, and are still unsaved.
  await tab('Defaults').click()
  await expect(text('Emergency Name')).toHaveValue('Front desk')
  await text('Default Area Code').fill('911')
  await button('Save Changes').click()
  await expect(text('Default Area Code')).toHaveAccessibleErrorMessage('This area code is not allowed')
  await expect(toast('please fix the errors above')).toBeVisible()
  await text('Default Area Code').fill('206')
  await field('Hold Music').click()
  await expect(option('Offers of the season (no audio tracks)')).toBeDisabled()
  await option('Jazz').click()
  expect(await findAccessibilityFaults(page, '[role=dialog]')).toEqual([])
  expect(await findLowContrastTexts(page, '[role=dialog]')).toEqual([])
  await button('Save Changes').click()
  await expect.poll(() => settings.default_area_code).toBe('206')
  expect(settings).toMatchObject({
    default_emergency_name: 'Front desk',
    default_hold_music_playlist: 2,
  })

  await button('Close admin').click()
  const reportRequest = page.waitForRequest(/reporting\/answer-rate/)
  await page.getByRole('group', { name: 'Date Range' }).getByRole('button').click()
  await page.getByRole('menuitem', { name: 'Yesterday' }).click()
  // This is midnight in Los Angeles.
  expect(decodeURIComponent((await reportRequest).url())).toMatch(/T0[78]:00:00/)
})

test('staff edit PBX settings with the keyboard, and the next attempt includes what failed to save', async ({
  page,
  service,
}) => {
  const bodies: unknown[] = []
  page.on('request', request => request.method() === 'PATCH' && bodies.push(request.postDataJSON()))
  await page.goto('/login?returnUrl=/admin/pbx-settings')
  await signIn(page, service, 'sven')
  await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
  const { admin, field, text, button, option, toast } = getParts(page)
  const rebuild = page.getByRole('dialog', { name: 'PBX settings updated' })

  await text('PBX Display Name').fill('Lakeside Clinics ')
  await text('SMS Sender Name').fill('Lakeside')
  await page.keyboard.press('Enter')
  await expect(rebuild).toBeVisible()
  expect(bodies).toEqual([{ company_name: 'Lakeside' }])
  await page.keyboard.press('Escape')
  await expect(rebuild).toHaveCount(0)

  // Escape closes the list, and it stays closed.
  const company = field('Company')
  await company.press('Enter')
  const search = page.getByRole('combobox', { name: 'Search companies...' })
  await expect(search).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(company).toBeFocused()
  await expect(search).toHaveCount(0)
  await company.press('Enter')
  await search.fill('partners 4999')
  await expect(option(/Partners 4999/)).toBeVisible()
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await expect(company).toContainText('Partners 4999')

  await button('System Settings').press('Enter')
  await field('Default Caller ID').press('Enter')
  await page.getByRole('combobox', { name: 'Search phone numbers...' }).fill('5553199')
  await expect(option(/5553199/)).toBeVisible()
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await expect(field('Default Caller ID')).toContainText('5553199')
  expect(await findAccessibilityFaults(page, '[role=dialog]')).toEqual([])
  expect(await findLowContrastTexts(page, '[role=dialog]')).toEqual([])

  service.faults.respondWith(500, { route: 'PATCH /app/v2/pbx/{pbxId}/system-settings/' })
  await button('Update').press('Enter')
  await expect(toast('Update failed')).toBeVisible()
  await button('Update').press('Enter')
  await expect(rebuild).toBeVisible()
  expect(service.get(staffPbxSettings).recordOf(CLINICS_PBX_ID).company_id).toBe(4999)
  expect(service.get(systemSettings).settingsOf(CLINICS_PBX_ID).default_caller_id).toBe('+12135553199')
  await rebuild.getByRole('button', { name: 'Rebuild and Reboot Devices' }).press('Enter')
  await expect(toast('Rebuild and reboot started')).toBeVisible()
  await expect(admin).toBeVisible()
})

test('missing settings are reported even in a collapsed section, and a long parking timeout needs confirmation', async ({
  page,
  service,
}) => {
  const settings = service.get(systemSettings).settingsOf(CLINICS_PBX_ID)
  await page.goto('/login?returnUrl=/admin/pbx-settings')
  await signIn(page, service, 'sula')
  await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
  const { admin, text, button, option, toast } = getParts(page)
  await button('Advanced PBX Settings').click()
  await text('Max Channels').fill('1e3')
  await expect(text('Max Channels')).toHaveValue('13')
  await text('Max Channels').fill('')
  await button('Advanced PBX Settings').click()
  await button('Update').click()
  await expect(toast('Please make an entry for the Max Channels.')).toBeVisible()
  await expect(text('Max Channels')).toBeFocused()
  await page.keyboard.type('120')

  await button('System Settings').click()
  await text('Call Park Timeout').fill('900')
  await button('Update').click()
  const question = page.getByRole('dialog', { name: 'Confirm Call Park Timeout' })
  await question.getByRole('button', { name: 'Reset timeout' }).click()
  await expect(text('Call Park Timeout')).toHaveValue('300')
  await text('Call Park Timeout').fill('601')
  await button('Update').click()
  await question.getByRole('button', { name: 'Continue' }).click()
  await page.getByRole('dialog', { name: 'PBX settings updated' }).getByText('Not now').click()
  expect(settings.call_park_timeout).toBe('601')

  // Both PBXs have their settings at the same address. Switching must still ask about unsaved changes.
  await text('SMS Sender Name').fill('Lakeside')
  for (const buttonName of ['Stay on page', 'Discard changes']) {
    await expect(text('SMS Sender Name')).toHaveValue('Lakeside')
    await admin.getByRole('button', { name: /^Switch PBX/ }).press('Enter')
    await option('Lakeside Laboratory').click()
    await page.getByRole('button', { name: 'Ok', exact: true }).click()
    await page.getByRole('button', { name: buttonName }).click()
  }
  await expect(text('SMS Sender Name')).toHaveValue('Lakeside Laboratory')
})

test('settings that failed to load cannot be edited, and unsaved changes return after an outage', async ({
  page,
  service,
}) => {
  const route = 'GET /app/v2/pbx/{pbxId}/system-settings/'
  const endOutage = service.faults.respondWith(503, { route, times: Infinity })
  await page.goto('/login?returnUrl=/admin/pbx-settings')
  await signIn(page, service, 'sula')
  await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
  const { admin, text, button } = getParts(page)
  await expect(admin).toContainText('Unable to load PBX settings')
  await expect(text('SMS Sender Name')).toHaveCount(0)
  endOutage()
  await button('Try again').press('Enter')

  // The update succeeds, but the settings cannot be fetched afterwards.
  await text('SMS Sender Name').fill('Lakeside')
  const endSecondOutage = service.faults.respondWith(503, { route, times: Infinity })
  const endDelay = service.faults.delay(1_000, { route: 'PATCH /app/v2/pbxes/{id}/' })
  await button('Update').click()
  await text('PBX Display Name').fill('Lakeside East')
  await page.getByRole('dialog', { name: 'PBX settings updated' }).getByText('Not now').click()
  await expect(admin).toContainText('Unable to load PBX settings')
  endDelay()
  endSecondOutage()
  await button('Try again').press('Enter')
  await expect(text('PBX Display Name')).toHaveValue('Lakeside East')
  await expect(text('SMS Sender Name')).toHaveValue('Lakeside')
  expect(service.get(staffPbxSettings).recordOf(CLINICS_PBX_ID).name).toBe('Lakeside Clinics')
})
