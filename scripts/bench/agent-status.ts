// The cost of an agent's own status while the banner, the phone and its page all show it.
import { openSignedInWithWebPhone } from '../../stage/signed-in-page'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import { type BenchContext, type Measurement, median } from './stage'

const POLL_MS = 30_000
const POLLS = 4
const SECONDS = 7
const SECOND_MS = 1_000
/** How long `countRenderedComponents` waits by itself. */
const COUNTING_MS = 500
const STATUS_REQUESTS = /\/call-queues\/agent\/$|\/user-agents\/[^/]+$/

export async function measureAgentStatusDisplay({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    await context.addInitScript(installRenderCounter)
    const page = await openSignedInWithWebPhone(context, service, 'anna', { callCenter: { isEnabled: true } })
    await page.getByRole('button', { name: 'Out of Queue' }).press('Enter')
    await page.getByRole('menuitem', { name: 'Lunch' }).click()
    await page.getByRole('button', { name: 'Web Phone' }).click()
    await page.getByText('Away - Lunch').waitFor()
    // In some seconds the phone tries to reach its PBX, which renders more components. So the median is used.
    const seconds: number[] = []
    while (seconds.length < SECONDS) {
      const { rendered } = await countRenderedComponents(page, () =>
        page.waitForTimeout(SECOND_MS - COUNTING_MS),
      )
      seconds.push(rendered)
    }
    const rendered = median(seconds)

    await page.clock.install()
    await page.reload()
    await page.getByText('Away - Lunch').waitFor()
    const countBefore = service.requests.length
    for (let poll = 0; poll < POLLS; poll++) {
      await page.clock.runFor(POLL_MS)
      await page.waitForTimeout(500)
    }
    const requests = service.requests
      .slice(countBefore)
      .filter(({ method, path }) => method === 'GET' && STATUS_REQUESTS.test(path))
    const perPoll = requests.length / POLLS
    return [
      {
        label: 'the clocks of an agent’s status, in banner and phone',
        value: `render ${rendered} components a second`,
        limit: 'their 2 texts',
        isWithin: rendered === 2,
      },
      {
        label: 'the same status in 30 s',
        value: `${perPoll} requests`,
        limit: 'one to each of two services',
        isWithin: perPoll === 2,
      },
    ]
  } finally {
    await context.close()
  }
}
