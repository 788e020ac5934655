// The cost of a supervisor's screens in a large clinic: 200 people wait in one queue, and 999 agents work.
import type { Page } from '@playwright/test'
import { signIn } from '../../stage/signed-in-page'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import type { BenchContext, Measurement } from './stage'

const CALLERS = '**/call-center-queues/members/**'
const MAX_ROWS = 40

export async function measureCallCenter({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    await context.addInitScript(installRenderCounter)
    const page = await context.newPage()
    await page.goto(`${service.webUrl}/login?returnUrl=/reporting/queue-dashboard`)
    await signIn(page, service, 'grace')
    await page.getByRole('option', { name: 'Lakeside Clinics' }).click()
    const renameLastCaller = await mockSameCallers(page)
    await page.getByRole('combobox', { name: 'Select a call queue' }).click()
    await page.getByRole('option', { name: 'Clinic 1' }).first().click()
    await page.getByRole('cell', { name: 'Patient 200' }).waitFor()
    const silent = await countRenderedComponents(page, () => poll(page))
    renameLastCaller()
    const changed = await countRenderedComponents(page, () => poll(page))

    await page.goto(`${service.webUrl}/reporting/agent-status`)
    const rows = page.getByRole('table', { name: 'Agent Status' }).locator('tbody tr')
    await rows.first().waitFor()
    const mounted = await rows.count()
    return [
      {
        label: 'a poll of 200 callers and 300 agents without news',
        value: `renders ${silent.rendered} of ${silent.mounted} components`,
        limit: 'none',
        isWithin: silent.rendered === 0,
      },
      {
        label: 'the same with one caller changed',
        value: `renders ${changed.rendered} of ${changed.mounted} components`,
        limit: 'a tenth',
        isWithin: changed.rendered > 0 && changed.rendered <= changed.mounted / 10,
      },
      {
        label: 'the board with 999 agents',
        value: `${mounted} rows mounted`,
        limit: `${MAX_ROWS} rows`,
        isWithin: mounted > 0 && mounted <= MAX_ROWS,
      },
    ]
  } finally {
    await context.close()
  }
}

/** Makes every poll return the same callers and waiting times. Returns a function that renames the last caller. */
async function mockSameCallers(page: Page): Promise<() => void> {
  let response: { calls: { cidName: string }[] } | undefined
  await page.route(CALLERS, async route => {
    if (!response) {
      const first = await route.fetch()
      response = await first.json()
    }
    await route.fulfill({ json: response, headers: { 'Access-Control-Allow-Origin': '*' } })
  })
  return () => {
    const last = response?.calls.at(-1)
    if (last) last.cidName = 'Another caller'
  }
}

/** Triggers a poll, as when the user returns to the page. */
async function poll(page: Page): Promise<void> {
  const responseReceived = page.waitForResponse(CALLERS)
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange', { bubbles: true })))
  await responseReceived
}
