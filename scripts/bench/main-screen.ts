// The cost of the screen that is open all day: while nothing happens, and for one change.
import type { Page } from '@playwright/test'
import { openSignedInWithWebPhone } from '../../stage/signed-in-page'
import { measureMainThreadLoad } from './busy-share'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import type { BenchContext, Measurement } from './stage'

const SETTLING_MS = 3_000
const IDLE_SECONDS = 20

export async function measureMainScreen({ browser, service }: BenchContext): Promise<Measurement[]> {
  const context = await browser.newContext()
  try {
    await context.addInitScript(installRenderCounter)
    const page = await openSignedInWithWebPhone(context, service, 'anna')
    await page.getByRole('button', { name: 'Voicemail, 4 new' }).waitFor()
    // Without a PBX, the app shows an indicator with an endless animation.
    await page.getByRole('button', { name: 'Problem detected. Open app status.' }).waitFor()
    await page.waitForTimeout(SETTLING_MS)
    const share = await measureMainThreadLoad(page, IDLE_SECONDS)
    const hidden = await changeSetting(page, 'fax', { includeCoverPage: true })
    const shown = await changeSetting(page, 'webPhone', { doNotDisturbTimestamp: null })
    return [
      {
        label: 'idle main screen, with a pulsing chip',
        value: `${(share * 100).toFixed(2)} % of a core`,
        limit: '1 %',
        isWithin: share < 0.01,
      },
      {
        label: 'a changed setting that the screen does not show',
        value: `renders ${hidden.rendered} of ${hidden.mounted} components`,
        limit: 'none',
        isWithin: hidden.rendered === 0,
      },
      {
        label: 'do not disturb, shown by one control',
        value: `renders ${shown.rendered} of ${shown.mounted} components`,
        limit: 'a tenth',
        isWithin: shown.rendered > 0 && shown.rendered <= shown.mounted / 10,
      },
    ]
  } finally {
    await context.close()
  }
}

/** Changes a stored setting as another tab would. */
function changeSetting(page: Page, group: string, fields: object) {
  return countRenderedComponents(page, () =>
    page.evaluate(
      ([name, change]) => {
        const key = 'app-settings'
        const settings = JSON.parse(localStorage.getItem(key) ?? '{}')
        localStorage.setItem(key, JSON.stringify({ ...settings, [name]: { ...settings[name], ...change } }))
        window.dispatchEvent(new StorageEvent('storage', { key }))
      },
      [group, fields] as const,
    ),
  )
}
