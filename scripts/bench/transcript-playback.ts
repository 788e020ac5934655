// Following the longest transcript at the highest playback speed.
import { openSignedIn } from '../../stage/signed-in-page'
import { measureMainThreadLoad } from './busy-share'
import type { BenchContext, Measurement } from './stage'

const SECONDS = 10
/** The start of a part of the call without long silences. */
const START_MS = 600_000

export async function measureTranscriptPlayback({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    await context.addInitScript(() => localStorage.setItem('audioplayer_playbackSpeed', '4'))
    const page = await openSignedIn(context, service, 'anna')
    await page.goto(`${service.webUrl}/call-analytics/20010`)
    const turns = page.getByRole('button', { name: /^Play from/ })
    await turns.first().waitFor()
    await page.getByRole('slider').fill(String(START_MS))
    const idleShare = await measureMainThreadLoad(page, SECONDS)
    await page.getByRole('button', { name: 'Play', exact: true }).click()
    await page
      .getByRole('button', { name: /^Pause from/ })
      .first()
      .waitFor()
    const share = (await measureMainThreadLoad(page, SECONDS)) - idleShare
    return [
      {
        label: `a transcript of ${await turns.count()} turns playing at 2x`,
        value: `${(share * 100).toFixed(1)} % of the main thread`,
        limit: '5 %',
        isWithin: share < 0.05,
      },
    ]
  } finally {
    await context.close()
  }
}
