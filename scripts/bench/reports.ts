// A year of calls by the hour: how the page processes the response, and how long it takes to render the chart.
import { getDailyChartPoints } from '../../renderer/reporting/call-outcome-counts'
import { signIn } from '../../stage/signed-in-page'
import { type BenchContext, type Measurement, median } from './stage'

const ROUNDS = 9
const HOURS = 366 * 24
const HOUR_MS = 60 * 60_000

export async function measureReports({ browser, service }: BenchContext): Promise<Measurement[]> {
  const grouping = timeGrouping()
  const renderingMs = await measureRendering({ browser, service })
  return [
    {
      label: `${HOURS.toLocaleString('en')} hours grouped into days`,
      value: `${grouping.toFixed(0)} ms`,
      limit: '30 ms',
      isWithin: grouping <= 30,
    },
    {
      label: 'a report of a year, from the press to its bars',
      value: `${renderingMs.toFixed(0)} ms`,
      limit: '400 ms',
      isWithin: renderingMs <= 400,
    },
  ]
}

function timeGrouping(): number {
  const start = Date.UTC(2024, 0, 1)
  const segments = Array.from({ length: HOURS }, (_, hour) => ({
    dateRange: { start: new Date(start + hour * HOUR_MS).toISOString() },
    counts: { answered: 3, rejected: 1 },
  }))
  return median(
    Array.from({ length: ROUNDS }, () => {
      const startedAt = performance.now()
      getDailyChartPoints(segments, 'America/Chicago')
      return performance.now() - startedAt
    }),
  )
}

/** Switches from the table to the chart in each round, with the data already loaded. */
async function measureRendering({
  browser,
  service,
}: Pick<BenchContext, 'browser' | 'service'>): Promise<number> {
  const context = await browser.newContext({ viewport: { width: 1280, height: 900 } })
  try {
    const page = await context.newPage()
    await page.goto(`${service.webUrl}/login?returnUrl=/reporting/inbound-answer-rate`)
    await signIn(page, service, 'grace')
    await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
    await page.getByRole('group', { name: 'Date Range' }).getByRole('button').click()
    await page.getByRole('menuitem', { name: 'Custom Range' }).click()
    const year = page.getByRole('textbox', { name: 'After year' })
    await year.fill(String(Number(await year.inputValue()) - 1))
    await year.press('Enter')
    await page.getByText('Calls Per Day').waitFor()

    const times: number[] = []
    for (let round = 0; round < ROUNDS; round++) {
      await page.getByRole('button', { name: 'Table', exact: true }).click()
      await page.getByRole('table').waitFor()
      times.push(
        await page
          .getByRole('button', { name: 'Chart', exact: true })
          .evaluate(async (button: HTMLElement) => {
            const startedAt = performance.now()
            button.click()
            while (document.querySelectorAll('.recharts-bar-rectangle').length < 2 * 365) {
              await new Promise(requestAnimationFrame)
            }
            document.body.getBoundingClientRect()
            return performance.now() - startedAt
          }),
      )
    }
    return median(times)
  } finally {
    await context.close()
  }
}
