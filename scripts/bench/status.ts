// The status page for a user with as many lines as a PBX can have.
import { addManyLinesToUser } from '../../stage/many-lines'
import { openSignedIn } from '../../stage/signed-in-page'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import type { BenchContext, Measurement } from './stage'

const ONE_SECOND_MS = 1_000
/** Banners may still appear during this time. */
const SETTLING_MS = 3_000

export async function measureStatusPage({ browser, service }: BenchContext): Promise<Measurement[]> {
  addManyLinesToUser(service, 'mia')
  const context = await browser.newContext()
  try {
    await context.addInitScript(installRenderCounter)
    const page = await openSignedIn(context, service, 'mia')
    await page.goto(`${service.webUrl}/status/advanced`)
    await page.getByText('Extensions (999)').waitFor()
    await page.getByText(/^\d+s ago$/).waitFor()
    await page.waitForTimeout(SETTLING_MS)
    const { rendered, mounted } = await countRenderedComponents(page, () =>
      page.waitForTimeout(ONE_SECOND_MS),
    )
    return [
      {
        label: "the heartbeat's age beside 999 extensions",
        value: `renders ${rendered} of ${mounted} components in a second or two`,
        limit: '2',
        isWithin: rendered > 0 && rendered <= 2,
      },
    ]
  } finally {
    await context.close()
  }
}
