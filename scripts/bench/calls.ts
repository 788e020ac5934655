// How soon a call rings and is heard, and what 200 of them leave behind in the page.
import { resolve } from 'node:path'
import { type CDPSession, chromium, type Page } from '@playwright/test'
import { build } from 'vite'
import { pickLoopbackAddress } from '../../local-service/pbx/loopback'
import { startLocalService } from '../../local-service/service'
import { chromiumOptions } from '../chromium'
import { type Figure, median } from './stage'

const home = resolve(import.meta.dirname, '../..')
const PBX_ID = 7
const CALLS = 200
/** Whose sound is waited for. */
const HEARD_CALLS = 10
/** The SIP library lets go of a call's session half a minute after its end. */
const SETTLING_MS = 40_000

export async function measureCalls(): Promise<Figure[]> {
  await build({ configFile: resolve(home, 'vite.config.ts'), mode: 'phone', logLevel: 'error' })
  const service = await startLocalService({
    pages: resolve(home, 'dist/renderer-phone'),
    pbxHost: pickLoopbackAddress(),
  })
  const args = ['--ignore-certificate-errors', '--autoplay-policy=no-user-gesture-required']
  const browser = await chromium.launch(chromiumOptions(args))
  try {
    const page = await browser.newPage()
    await page.goto(service.webUrl)
    await page.evaluate(
      ([tokens, pbxId]) => {
        window.voice = 500
        return window.phone.begin(tokens, pbxId)
      },
      [service.people.signIn('anna'), PBX_ID] as const,
    )
    await page.waitForFunction(() => window.phone.status() === 'READY')
    const caller = service.pbx.outside('+12025550199')
    caller.speak(600)
    const heap = await page.context().newCDPSession(page)
    await heap.send('Performance.enable')

    const ringing: number[] = []
    const sound: number[] = []
    const before = await countLeftovers(heap)
    for (let call = 0; call < CALLS; call++) {
      const calledAt = performance.now()
      void caller.call('anna')
      await waitForCall(page, 'RINGING')
      ringing.push(performance.now() - calledAt)
      const answeredAt = performance.now()
      await page.evaluate(() => window.phone.answerCall())
      if (call < HEARD_CALLS) {
        await page.evaluate(() => window.phone.hears(600, 10_000))
        while (!caller.hears(500)) await new Promise(resolve => setTimeout(resolve, 5))
        sound.push(performance.now() - answeredAt)
      }
      caller.hangUp()
      await waitForCall(page, undefined)
    }
    await new Promise(resolve => setTimeout(resolve, SETTLING_MS))
    const after = await countLeftovers(heap)
    const grown = after.map((count, index) => count - (before[index] ?? 0))
    return [
      {
        what: 'INVITE to a ringing screen',
        value: `${median(ringing).toFixed(0)} ms, the slowest ${Math.max(...ringing).toFixed(0)}`,
        limit: '300 ms',
        isWithin: median(ringing) <= 300,
      },
      {
        what: 'Accept to sound both ways',
        value: `${median(sound).toFixed(0)} ms, the slowest ${Math.max(...sound).toFixed(0)}`,
        limit: '1000 ms',
        isWithin: median(sound) <= 1000,
      },
      {
        what: `left behind by ${CALLS} calls`,
        value: `${grown[0]} audio nodes, ${grown[1]} connections, ${grown[2]} elements, ${grown[3]} listeners`,
        limit: 'nothing that grows with them',
        isWithin: grown.every(count => count < CALLS / 5),
      },
    ]
  } finally {
    await browser.close()
    await service.stop()
  }
}

async function waitForCall(page: Page, status: string | undefined): Promise<void> {
  await page.waitForFunction(status => window.phone.calls()[0]?.status === status, status, { polling: 5 })
}

async function countLeftovers(heap: CDPSession): Promise<number[]> {
  await heap.send('HeapProfiler.collectGarbage')
  const { metrics } = await heap.send('Performance.getMetrics')
  return ['AudioHandlers', 'RTCPeerConnections', 'Nodes', 'JSEventListeners'].map(
    name => metrics.find(metric => metric.name === name)?.value ?? 0,
  )
}
