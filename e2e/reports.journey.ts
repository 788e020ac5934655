import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import calls from '../local-service/records/calls'
import extensions from '../local-service/records/extensions'
import { DENTAL_PBX_ID, LABORATORY_PBX_ID } from '../local-service/seed'
import { openSignedIn, signIn, switchPbx } from '../stage/signed-in-page'
import { findAccessibilityFaults, findLowContrastTexts } from './accessibility'
import { expect, test } from './fixtures'

// In this time zone, the date differs from that of the PBX for most of the day.
test.use({ timezoneId: 'Asia/Tokyo' })

const REPORTS = ['inbound-answer-rate', 'number-comparison', 'extension-comparison'] as const

const getParts = (page: Page) => {
  const main = page.getByRole('main')
  return {
    main,
    exportButton: main.getByRole('button', { name: 'Export CSV' }),
    dates: main.getByRole('group', { name: 'Date Range' }).getByRole('button'),
    figure: (label: string) =>
      main
        .locator('dl > div')
        .filter({ has: page.getByText(label, { exact: true }) })
        .locator('dd')
        .first(),
  }
}

async function selectRange(page: Page, name: string) {
  await getParts(page).dates.click()
  await page.getByRole('menuitem', { name }).click()
}

/** Downloads the CSV file, and returns its rows without the first one. */
async function readExport(page: Page): Promise<string[][]> {
  const download = page.waitForEvent('download')
  await getParts(page).exportButton.click()
  const text = await readFile(await (await download).path(), 'utf8')
  return text
    .split('\n')
    .slice(1)
    .map(line => line.split(','))
}

const sumColumn = (rows: string[][], column: number) =>
  rows.reduce((sum, row) => sum + Number(row[column]), 0).toLocaleString('en')

test('the calls of a week add up to the same total in each report, its table and its CSV file', async ({
  context,
  service,
}) => {
  // Shortly after midnight, this is the only call of today.
  service.get(calls).miss({ pbxId: DENTAL_PBX_ID })
  const page = await openSignedIn(context, service, 'anna')
  const { main, figure } = getParts(page)
  await page.goto('/reporting/inbound-answer-rate')
  await selectRange(page, 'Last 7 Days')
  await expect(main).toContainText('Calls Per Day')
  // The range covers eight days in the time zone of the PBX, not in that of the browser.
  await expect(main.locator('.recharts-bar').first().locator('.recharts-bar-rectangle')).toHaveCount(8)
  const total = sumColumn(await readExport(page), 4)
  await expect(figure('Total Calls')).toHaveText(total)
  await main.getByRole('button', { name: 'Table', exact: true }).click()
  const cells = main.getByRole('row').locator('td:last-child')
  await expect(cells).toHaveCount(2)
  const counts = (await cells.allTextContents()).map(text => [text.replaceAll(',', '')])
  expect(sumColumn(counts, 0)).toBe(total)

  await page.goto('/reporting/number-comparison')
  await selectRange(page, 'Last 7 Days')
  await expect(figure('Total Inbound Calls')).toHaveText(total)
  expect(sumColumn(await readExport(page), 3)).toBe(total)
})

test.describe("on a computer whose day begins at one o'clock", () => {
  test.use({ timezoneId: 'America/Havana' })

  test('the report of a PBX in Kathmandu covers its whole day, and nothing of the day before', async ({
    context,
    service,
  }) => {
    const setTime = (time: string) => {
      service.faults.clockSkewMs = Date.parse(time) - Date.now()
    }
    // Five minutes past midnight in Kathmandu.
    setTime('2026-03-07T18:20:00Z')
    service.get(calls).miss({ pbxId: DENTAL_PBX_ID })
    const now = '2026-03-08T07:00:00Z'
    setTime(now)
    await context.clock.install({ time: now })
    await context.route('**/system-settings/', async route => {
      const response = await route.fetch()
      const json = { ...(await response.json()), default_time_zone: 'Asia/Kathmandu' }
      await route.fulfill({ response, json })
    })
    const page = await openSignedIn(context, service, 'anna', '/reporting/inbound-answer-rate')
    const { main, figure } = getParts(page)
    await expect(figure('Missed Calls')).toHaveText('1')
    await expect(main.locator('.recharts-xAxis-tick-labels')).toHaveText(/^12:00\sAM$/)
    expect(await readExport(page)).toEqual([
      ['2026-03-08 00:00:00', '2026-03-08 00:44:59', '0', '1', '1', '0'],
    ])

    // In Havana, daylight saving time skips the hour after midnight.
    await selectRange(page, 'Custom Range')
    const dialog = page.getByRole('dialog', { name: 'Select Date Range' })
    for (const [bound, time = ''] of [
      ['After', '1230a'],
      ['Before', '1245a'],
    ]) {
      await dialog.getByLabel(`${bound} hour`).click()
      await page.keyboard.type(time)
    }
    await page.keyboard.press('Enter')
    await expect(dialog).toBeHidden()
    await expect(figure('Missed Calls')).toHaveText('1')
    await selectRange(page, 'Custom Range')
    await expect(dialog.getByLabel('After hour')).toHaveValue('12')
  })
})

test('the chart of a large office grows on request, and choosing several numbers sends one request', async ({
  context,
  page,
  service,
}) => {
  const [desk] = service.get(extensions).collection.all.filter(({ name }) => name === 'Desk 1')
  if (desk) desk.name = '=1+1'
  await page.goto('/login?returnUrl=/reporting/number-comparison')
  await signIn(page, service, 'grace')
  await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
  const { main, figure } = getParts(page)
  await selectRange(page, 'Last 90 Days')
  await expect(main).toContainText('Showing 50 of')
  const bars = main.locator('.recharts-bar-rectangle')
  await expect(bars).toHaveCount(50)
  await main.getByRole('button', { name: /^Show More/ }).press('Enter')
  await expect(bars).toHaveCount(100)

  const countRequests = () =>
    service.requests.filter(({ path }) => path.endsWith('/number-comparison/')).length
  const before = countRequests()
  await main.getByRole('button', { name: 'Number All Numbers' }).press('Enter')
  await page.keyboard.type('clinic 100')
  const options = page.getByRole('option')
  await expect(options.first()).toContainText('Clinic 100')
  for (const index of [0, 1, 2]) await options.nth(index).click()
  await page.keyboard.press('Escape')
  await expect(figure('Total Numbers')).toHaveText('3')
  expect(countRequests()).toBe(before + 1)
  await main.getByRole('button', { name: 'Number 3 selected' }).press('Enter')
  for (const index of [0, 1, 2]) await options.nth(index).click()
  await page.keyboard.press('Escape')
  await expect(bars).toHaveCount(100)

  await page.goto('/reporting/extension-comparison')
  await selectRange(page, 'Last 90 Days')
  await expect(main).toContainText('Showing 25 of')
  const rows = await readExport(page)
  expect(rows.map(([label]) => label)).toContain("'=1+1 (1001)")
  await context.close()
})

test('phone numbers that failed to load are requested again when their list is reopened', async ({
  context,
  service,
}) => {
  const endOutage = service.faults.respondWith(503, { route: 'GET /phone-numbers/', times: Infinity })
  const page = await openSignedIn(context, service, 'anna', '/reporting/number-comparison')
  const field = page.getByRole('button', { name: 'Number All Numbers' })
  await field.press('Enter')
  await expect(page.getByRole('alert').filter({ hasText: 'Something went wrong' })).toBeVisible()
  endOutage()
  await page.keyboard.press('Escape')
  await field.press('Enter')
  await expect(page.getByRole('option', { name: 'Main number' })).toBeVisible()
})

test('empty reports, failed requests and missing extension names are told apart', async ({
  page,
  service,
}) => {
  service.get(calls).miss({ pbxId: LABORATORY_PBX_ID })
  const endOutage = service.faults.respondWith(503, {
    route: 'GET /app/v1/pbx/{pbxId}/system-settings/',
    times: Infinity,
  })
  await page.goto('/login?returnUrl=/reporting/inbound-answer-rate')
  await signIn(page, service, 'grace')
  await page.getByRole('option', { name: 'Lakeside Laboratory' }).click()
  const { main, exportButton, figure } = getParts(page)
  await expect(main).toContainText('Error loading call data')
  endOutage()
  await main.getByRole('button', { name: 'Try again' }).press('Enter')
  await expect(figure('Missed Calls')).toHaveText('1')

  await selectRange(page, 'Yesterday')
  await expect(main).toContainText('No call data available')
  await expect(exportButton).toHaveAttribute('aria-disabled', 'true')

  const endFailure = service.faults.respondWith(500, {
    route: 'GET /app/v1/reporting/answer-rate/',
    times: Infinity,
  })
  await selectRange(page, 'Last 7 Days')
  await expect(main).toContainText('Error loading call data')
  await expect(main).not.toContainText('Total Calls')
  await expect(exportButton).toHaveAttribute('aria-disabled', 'true')
  endFailure()

  service.faults.respondWith(500, { route: 'GET /app/v1/extensions/', times: Infinity })
  await page.goto('/reporting/extension-comparison')
  await expect(main.getByTitle('10', { exact: true }).first()).toBeVisible()
})

test('a range of more than a year is rejected, and one that ends before it begins cannot be set', async ({
  context,
  service,
}) => {
  const page = await openSignedIn(context, service, 'anna', '/reporting/number-comparison')
  const { main, exportButton } = getParts(page)
  await selectRange(page, 'Custom Range')
  const dialog = page.getByRole('dialog', { name: 'Select Date Range' })
  await dialog.getByRole('textbox', { name: 'After year' }).fill('2020')
  await page.keyboard.press('Enter')
  await expect(main).toContainText('Please select a range of 365 days or less.')
  await expect(exportButton).toHaveAttribute('aria-disabled', 'true')

  await selectRange(page, 'Custom Range')
  await dialog.getByRole('textbox', { name: 'Before year' }).fill('2019')
  await expect(dialog).toContainText('After must be on or before Before')
  await expect(dialog.getByRole('button', { name: 'Set Date Range' })).toHaveAttribute(
    'aria-disabled',
    'true',
  )
})

test('switching the PBX resets a report, and only administrators can open one', async ({
  page,
  context,
  service,
}) => {
  await page.goto('/login?returnUrl=/reporting/number-comparison')
  await signIn(page, service, 'grace')
  await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
  const { main, dates } = getParts(page)
  await selectRange(page, 'Last 30 Days')
  await expect(main).toContainText('Clinic 1')
  await switchPbx(page, 'Lakeside Laboratory')
  await expect(main).toContainText('No number data available')
  await expect(dates).toHaveText('Today')
  await expect(main).not.toContainText('Clinic')

  const otherContext = await context.browser()?.newContext()
  if (!otherContext) throw new Error('No browser')
  const otherPage = await openSignedIn(otherContext, service, 'mia')
  for (const report of REPORTS) {
    await otherPage.goto(`${service.webUrl}/reporting/${report}`)
    await expect(otherPage).not.toHaveURL(/reporting/)
  }
  await otherContext.close()
})

for (const report of REPORTS) {
  test(`${report} is accessible, and has enough contrast in both color modes`, async ({
    context,
    service,
  }) => {
    const page = await openSignedIn(context, service, 'anna', `/reporting/${report}`)
    const { main } = getParts(page)
    // There may be no calls of today yet.
    await selectRange(page, 'Last 7 Days')
    await expect(main.locator('.recharts-bar-rectangle').first()).toBeVisible()
    expect(await findAccessibilityFaults(page, 'main')).toEqual([])
    // `findLowContrastTexts` does not check the text of charts, so the test compares the colors of a label.
    const readAxis = (colorMode: string) =>
      main
        .locator('.recharts-cartesian-axis-tick-value')
        .first()
        .evaluate((text, colorMode) => {
          document.documentElement.dataset.colorMode = colorMode
          return getComputedStyle(text).fill
        }, colorMode)
    expect(await readAxis('dark')).not.toBe(await readAxis('light'))
    await main.getByRole('button', { name: 'Table', exact: true }).click()
    await expect(main.getByRole('table')).toBeVisible()
    expect(await findAccessibilityFaults(page, 'main')).toEqual([])
    expect(await findLowContrastTexts(page, 'main')).toEqual([])
  })
}
