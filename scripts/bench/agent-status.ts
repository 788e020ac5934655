// The cost of an agent's own status while the banner, the phone and its page all show it.
import { openWithPhone } from '../../stage/signed-in-page'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import { type BenchContext, type Measurement, median } from './stage'

const POLL_MS = 30_000
const POLLS = 4
const SECONDS = 7
const SECOND_MS = 1_000
/** How long `countRenderedComponents` waits by itself. */
const COUNTING_MS = 500
const QUESTIONS = /\/call-queues\/agent\/$|\/user-agents\/[^/]+$/

export async function measureAgentStatus({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    await context.addInitScript(installRenderCounter)
    const page = await openWithPhone(context, service, 'anna', { callCenter: { isEnabled: true } })
    await page.getByRole('button', { name: 'Out of Queue' }).press('Enter')
    await page.getByRole('menuitem', { name: 'Lunch' }).click()
    await page.getByRole('button', { name: 'Web Phone' }).click()
    await page.getByText('Away - Lunch').waitFor()
    // In some seconds the phone tries to reach its PBX, which renders more components.
    const seconds: number[] = []
    while (seconds.length < SECONDS) {
      const { drawn } = await countRenderedComponents(page, () =>
        page.waitForTimeout(SECOND_MS - COUNTING_MS),
      )
      seconds.push(drawn)
    }
    const drawn = median(seconds)

    await page.clock.install()
    await page.reload()
    await page.getByText('Away - Lunch').waitFor()
    const asked = service.requests.length
    for (let poll = 0; poll < POLLS; poll++) {
      await page.clock.runFor(POLL_MS)
      await page.waitForTimeout(500)
    }
    const questions = service.requests
      .slice(asked)
      .filter(({ method, path }) => method === 'GET' && QUESTIONS.test(path))
    const perPoll = questions.length / POLLS
    return [
      {
        what: 'the clocks of an agent’s status, in banner and phone',
        value: `draw ${drawn} components a second`,
        limit: 'their 2 texts',
        isWithin: drawn === 2,
      },
      {
        what: 'the same status in 30 s',
        value: `${perPoll} questions`,
        limit: 'one to each of two services',
        isWithin: perPoll === 2,
      },
    ]
  } finally {
    await context.close()
  }
}
