// The 600 desk phones of a large PBX on one page: its rows, the cost of selecting one, and the requests of a mass edit.
import type { Page } from '@playwright/test'
import devices from '../../local-service/records/devices'
import { signIn } from '../../stage/signed-in-page'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import type { BenchContext, Measurement } from './stage'

export async function measureDevices({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    const page = await context.newPage()
    await page.addInitScript(installRenderCounter)
    await page.goto(`${service.webUrl}/login?returnUrl=/admin/devices`)
    await signIn(page, service, 'sven')
    await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
    const table = page.getByRole('table', { name: 'Devices' })
    await page.getByLabel('Results per page:').selectOption('All')
    await page.locator('table[aria-rowcount="601"]').waitFor()
    const rows = await table.locator('[data-index]').count()

    const tick = page.getByRole('checkbox', { name: 'Select Night desk' })
    await tick.hover()
    const { rendered, mounted } = await countRenderedComponents(page, () => tick.click())

    const most = await setFirmwareOfAll(page)
    const changed = service
      .get(devices)
      .collection.all.filter(phone => phone.desired_firmware_version === '5.0')
    return [
      {
        label: 'all 600 desk phones on one page',
        value: `${rows} rows mounted`,
        limit: '40',
        isWithin: rows <= 40,
      },
      {
        label: 'ticking one of them',
        value: `renders ${rendered} of ${mounted} components`,
        limit: '30',
        isWithin: rendered <= 30,
      },
      {
        label: `a new firmware for ${changed.length} phones`,
        value: `${most} requests open at once`,
        limit: '6',
        isWithin: most <= 6,
      },
    ]
  } finally {
    await context.close()
  }
}

async function setFirmwareOfAll(page: Page): Promise<number> {
  await page.getByRole('checkbox', { name: 'Select all devices' }).click()
  await page.getByRole('button', { name: 'Actions (600 selected)' }).click()
  await page.getByRole('menuitem', { name: 'Set desired firmware (600)' }).click()
  await page.evaluate(() => {
    performance.clearResourceTimings()
    performance.setResourceTimingBufferSize(5_000)
  })
  await page.getByRole('textbox', { name: 'Desired firmware version' }).fill('5.0')
  await page.keyboard.press('Enter')
  await page.getByRole('status').filter({ hasText: 'Desired firmware set' }).waitFor({ timeout: 120_000 })
  return page.evaluate(getMaxOpenRequests)
}

/** Returns the most requests that were open at the same time. Runs in the page. */
function getMaxOpenRequests(): number {
  const requests = performance
    .getEntriesByType('resource')
    .filter((entry): entry is PerformanceResourceTiming => entry instanceof PerformanceResourceTiming)
    .filter(({ name }) => name.includes('/devices/'))
  const opens = requests.map(({ startTime }) => startTime)
  return Math.max(
    ...opens.map(
      moment =>
        requests.filter(request => request.startTime <= moment && request.responseEnd > moment).length,
    ),
  )
}
