// Handling calls in the popup, while the main window that carries them is hidden.
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { type DesktopApp, startDesktopApp } from '../../desktop-stand-in/desktop-app'
import type { ExternalPhone } from '../../local-service/pbx/external-phone'
import { getRandomLoopbackAddress } from '../../local-service/pbx/loopback'
import { type LocalService, startLocalService } from '../../local-service/service'
import { installApp } from '../../stage/installed-app'
import { pressInBackground } from '../../stage/press-in-background'
import { signInWithWebPhone } from '../../stage/signed-in-page'
import { buildShell } from '../desktop'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import { type BenchContext, type Measurement, median } from './stage'

const CALLS = 9
const ONE_SECOND_MS = 1_000
/** Chromium slows down the timers of a page that has been hidden for five minutes. Here it does so after a second. */
const EARLY_THROTTLING = '--enable-features=IntensiveWakeUpThrottling:grace_period_seconds/1'
const THROTTLING_DELAY_MS = 3_000

export async function measurePopupCallHandling({ bundle }: BenchContext): Promise<Measurement[]> {
  await buildShell()
  const home = await mkdtemp(join(tmpdir(), 'measured-'))
  const service = await startLocalService({ pages: bundle, pbxHost: getRandomLoopbackAddress() })
  const installed = await installApp(home, { page: 'built', service })
  const args = ['--ignore-certificate-errors', '--use-fake-device-for-media-stream', EARLY_THROTTLING]
  const app = await startDesktopApp({ ...installed, appData: home, args })
  try {
    const popup = await openPopup(app, service)
    const caller = service.pbx.getExternalPhone('+12025550199', 'Jane Roe')
    const behind = await acceptCalls(popup, caller)
    void caller.call('anna')
    await press(popup, 'Accept incoming call')
    // The media connection is up.
    await popup.getByText(/^Connected \[/).waitFor()
    const { rendered } = await countRenderedComponents(popup, () => popup.waitForTimeout(ONE_SECOND_MS))
    caller.hangUp()
    await minimize(await app.page())
    const hidden = await acceptCalls(popup, caller)
    return [
      createTimeMeasurement('accepted in the popup, answered on the line', behind),
      createTimeMeasurement('the same with the main window long hidden', hidden),
      {
        label: 'a second or two of a running call',
        value: `${rendered} components rendered`,
        limit: '2',
        isWithin: rendered <= 2,
      },
    ]
  } finally {
    await app.kill()
    await service.stop()
    await rm(home, { recursive: true, maxRetries: 5 })
  }
}

/** Accepts calls in the popup, and returns the median time until the caller is connected. */
async function acceptCalls(popup: Page, caller: ExternalPhone): Promise<number> {
  const times: number[] = []
  for (let call = 0; call < CALLS; call++) {
    await popup.getByRole('article').waitFor({ state: 'detached' })
    const answered = caller.call('anna').then(Date.now)
    const pressed = await press(popup, 'Accept incoming call')
    times.push((await answered) - pressed)
    await popup.getByRole('button', { name: 'End this call' }).waitFor()
    caller.hangUp()
  }
  return median(times)
}

async function minimize(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page)
  const { windowId } = await session.send('Browser.getWindowForTarget')
  await session.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'minimized' } })
  while ((await page.evaluate(() => document.visibilityState)) !== 'hidden') await page.waitForTimeout(100)
  await page.waitForTimeout(THROTTLING_DELAY_MS)
}

function createTimeMeasurement(label: string, time: number): Measurement {
  return { label, value: `${time.toFixed(0)} ms`, limit: '150 ms', isWithin: time <= 150 }
}

/** Signs in a user with a phone, who then works in another program. Returns the popup. */
async function openPopup(app: DesktopApp, service: LocalService): Promise<Page> {
  const main = await app.page()
  await signInWithWebPhone(main, service, 'anna')
  await main.getByRole('heading', { name: 'Calls' }).waitFor()
  const popup = await app.page('/popup')
  await popup.addInitScript(installRenderCounter)
  await popup.reload()
  await popup.getByRole('button', { name: 'Dismiss' }).waitFor()
  while (!service.pbx.requests.some(({ method }) => method === 'SUBSCRIBE')) await main.waitForTimeout(100)
  await app.leaveProgram()
  return popup
}

/** Presses a button, and returns the time at which it was pressed. */
const press = (popup: Page, name: string) => pressInBackground(popup.getByRole('button', { name }))
