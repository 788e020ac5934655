// Scrolling through the longest list of blocked numbers that a PBX can have, and removing one of them.
import blockedNumbers from '../../local-service/records/blocked-numbers'
import { openSignedIn } from '../../stage/signed-in-page'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import { scrollAndMeasure } from './scrolling'
import type { BenchContext, Measurement } from './stage'

const COUNT = 9_999
/** Long enough for the dialog to close and return the focus to the list. */
const RESPONSE_DELAY_MS = 2_000

export async function measureBlockedNumberList({ browser, service }: BenchContext): Promise<Measurement[]> {
  const { all } = service.get(blockedNumbers).collection
  const initialLength = all.length
  const ofPbx = all.filter(entry => entry.pbx_id === 7).length
  for (let index = ofPbx; index < COUNT; index++) {
    all.push({ id: 10_000 + index, pbx_id: 7, number: `+1303${5_550_000 + index}` })
  }
  const context = await browser.newContext()
  try {
    const page = await openSignedIn(context, service, 'anna')
    await page.goto(`${service.webUrl}/settings/blocked_numbers`)
    const list = page.getByRole('main').locator('[data-scrolling-list]')
    const rows = list.getByRole('listitem')
    await rows.first().waitFor()

    const { longestFrame: scrolling } = await scrollAndMeasure(list)

    // Recording the rendered components slows down scrolling, so it starts only now.
    await page.addInitScript(installRenderCounter)
    await page.reload()

    const middle = rows.nth(6)
    const number = await middle.textContent()
    service.faults.delay(RESPONSE_DELAY_MS, { route: 'DELETE /blocked-numbers/{id}/' })
    await middle.getByRole('button').click()
    await page.getByRole('dialog').getByRole('button', { name: 'Unblock Number' }).click()
    await page.waitForTimeout(RESPONSE_DELAY_MS / 2)
    const { renderedInRows } = await countRenderedComponents(page, () =>
      list.getByText(number ?? '').waitFor({ state: 'detached' }),
    )
    return [
      {
        label: `scrolling through ${COUNT} blocked numbers`,
        value: `longest frame ${scrolling.toFixed(0)} ms`,
        limit: '32 ms',
        isWithin: scrolling <= 32,
      },
      {
        label: 'unblocking one of them',
        value: `renders ${renderedInRows} parts of other rows`,
        limit: 'none',
        isWithin: renderedInRows === 0,
      },
    ]
  } finally {
    await context.close()
    // The settings are measured with the same service, and show this list.
    all.length = initialLength
  }
}
