// The screen that stands open all day: what it costs while nothing happens, and what one change draws anew.
import type { Page } from '@playwright/test'
import { openSignedIn, takeLine } from '../../e2e/fixtures'
import { countDrawn, noteDrawnComponents } from './drawn-components'
import type { Figure, Stage } from './stage'

const SETTLING_MS = 3_000
const IDLE_SECONDS = 20

export async function measureMainScreen({ browser, service }: Stage): Promise<Figure[]> {
  const context = await browser.newContext()
  try {
    await context.addInitScript(noteDrawnComponents)
    const page = await openSignedIn(context, service, 'anna')
    await takeLine(page)
    await page.getByRole('button', { name: 'Voicemail, 4 new' }).waitFor()
    await page.waitForTimeout(SETTLING_MS)
    const share = await measureIdleShare(page)
    const hidden = await changeSetting(page, 'fax', { includeCoverPage: true })
    const shown = await changeSetting(page, 'webPhone', { doNotDisturbTimestamp: null })
    return [
      {
        what: 'idle main screen',
        value: `${(share * 100).toFixed(2)} % of a core`,
        limit: '1 %',
        isWithin: share < 0.01,
      },
      {
        what: 'a changed setting that the screen does not show',
        value: `draws ${hidden.drawn} of ${hidden.mounted} components`,
        limit: 'none',
        isWithin: hidden.drawn === 0,
      },
      {
        what: 'do not disturb, shown by one control',
        value: `draws ${shown.drawn} of ${shown.mounted} components`,
        limit: 'a tenth',
        isWithin: shown.drawn > 0 && shown.drawn <= shown.mounted / 10,
      },
    ]
  } finally {
    await context.close()
  }
}

/** The part of a core that the page's main thread takes while nobody touches it. */
async function measureIdleShare(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable')
  const readBusySeconds = async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN
  }
  // What the start has left is cleared away at some time or other.
  await session.send('HeapProfiler.collectGarbage')
  const before = await readBusySeconds()
  await page.waitForTimeout(IDLE_SECONDS * 1_000)
  return ((await readBusySeconds()) - before) / IDLE_SECONDS
}

/** As another tab does it. */
function changeSetting(page: Page, group: string, fields: object) {
  return countDrawn(page, () =>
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
