// Whether people who talk notice that their phones ask again who is on the phone.
import { chromium } from '@playwright/test'
import { openBarePhone, PHONE_ARGUMENTS } from '../../e2e/bare-phone/open'
import { pickLoopbackAddress } from '../../local-service/pbx/loopback'
import { startLocalService } from '../../local-service/service'
import { chromiumOptions } from '../chromium'
import type { Figure } from './stage'

const ENTRIES = 100
const ROUNDS = 10

export async function measurePresence(): Promise<Figure[]> {
  const service = await startLocalService({ pbxHost: pickLoopbackAddress() })
  const browser = await chromium.launch(chromiumOptions(PHONE_ARGUMENTS))
  try {
    const caller = await openBarePhone(browser, service, 'anna', 500)
    const callee = await openBarePhone(browser, service, 'jose', 800)
    const lots = Array.from({ length: ENTRIES }, (_, index) => `park+590${1 + (index % 2)}`)
    await caller.evaluate(lots => window.barePhone.watch(lots), lots)
    await caller.evaluate(() => window.barePhone.call('1002'))
    await callee.waitForFunction(() => window.barePhone.isRinging())
    await callee.evaluate(() => window.barePhone.pickUp())
    await caller.waitForFunction(() => window.barePhone.measure())
    await callee.waitForFunction(() => window.barePhone.measure())

    const count = () =>
      Promise.all([caller, callee].map(page => page.evaluate(() => window.barePhone.countSound())))
    const before = await count()
    const started = performance.now()
    for (let round = 0; round < ROUNDS; round++) {
      await caller.evaluate(() => window.barePhone.watch([]))
    }
    const time = (performance.now() - started) / ROUNDS
    await new Promise(resolve => setTimeout(resolve, 500))
    const after = await count()
    const grow = (key: keyof (typeof after)[number]) =>
      after.reduce((sum, figures, index) => sum + figures[key] - (before[index]?.[key] ?? 0), 0)
    return [
      {
        what: `${ENTRIES} presence entries renewed in a call`,
        value: `${grow('lost')} of ${grow('packets')} packets lost, ${grow('concealedMs').toFixed(0)} ms made up, ${time.toFixed(0)} ms each`,
        limit: '0 packets',
        isWithin: grow('lost') === 0,
      },
    ]
  } finally {
    await browser.close()
    await service.stop()
  }
}
