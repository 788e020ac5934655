// The 300 schedules of a large PBX on one page, and how many of them request their hours.
import { signIn } from '../../stage/signed-in-page'
import type { BenchContext, Measurement } from './stage'

const HOURS = /^\/assets\/v1\/schedules\/[^/]+\/events$/

export async function measureSchedules({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    const page = await context.newPage()
    await page.goto(`${service.webUrl}/login?returnUrl=/admin/schedules`)
    await signIn(page, service, 'grace')
    await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
    const cards = page.getByRole('link', { name: /^Clinic \d+$/ })
    await cards.first().waitFor()
    await page.getByLabel('Results per page:').selectOption('All')
    await page.getByRole('link', { name: 'Clinic 300', exact: true }).waitFor()
    await page.getByText('9:00 am - 5:00 pm').first().waitFor()
    await page.waitForLoadState('networkidle')
    const visible = await cards.evaluateAll(
      links => links.filter(link => link.getBoundingClientRect().top < innerHeight).length,
    )
    const requestCount = service.requests.filter(({ path }) => HOURS.test(path)).length
    return [
      {
        label: `a list of ${await cards.count()} schedules`,
        value: `asks for the hours of ${requestCount}`,
        limit: `${visible}, those in view`,
        isWithin: requestCount <= visible,
      },
    ]
  } finally {
    await context.close()
  }
}
