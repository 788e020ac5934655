// How soon a call rings and is heard, whether its sound suffers when the presence of a hundred colleagues arrives, and
// what 200 calls leave behind in the page.
import { resolve } from 'node:path'
import { type CDPSession, chromium, type Page } from '@playwright/test'
import { build } from 'vite'
import type { ExternalPhone } from '../../local-service/pbx/external-phone'
import { getRandomLoopbackAddress } from '../../local-service/pbx/loopback'
import { createSeed, type Seed } from '../../local-service/seed'
import { startLocalService } from '../../local-service/service'
import { getChromiumLaunchOptions } from '../../stage/chromium'
import { type Measurement, median } from './stage'

const home = resolve(import.meta.dirname, '../..')
const PBX_ID = 7
const CALLS = 200
/** The number of calls whose sound is measured. */
const HEARD_CALLS = 10
const PRESENCES = 100
/** The SIP library releases the session of a call half a minute after its end. */
const SETTLING_MS = 40_000

interface Colleague {
  id: number
  name: string
  uuid: string
}

export async function measurePhoneCalls(): Promise<Measurement[]> {
  await build({
    configFile: resolve(home, 'vite.config.ts'),
    mode: 'phone',
    logLevel: 'error',
    // A production build does not log every SIP message.
    define: { __BUILD_ENVIRONMENT__: '"production"' },
  })
  const seed = createSeed()
  const colleagues = addColleagues(seed)
  const pages = resolve(home, 'dist/renderer-phone')
  const service = await startLocalService({ pages, seed, pbxHost: getRandomLoopbackAddress() })
  const args = ['--ignore-certificate-errors', '--autoplay-policy=no-user-gesture-required']
  const browser = await chromium.launch(getChromiumLaunchOptions(args))
  try {
    const page = await browser.newPage()
    await page.goto(service.webUrl)
    await page.evaluate(
      ([tokens, pbxId]) => {
        window.voice = 500
        return window.phone.begin(tokens, pbxId)
      },
      [service.accounts.signIn('anna'), PBX_ID] as const,
    )
    await page.waitForFunction(() => window.phone.status() === 'READY')
    const caller = service.pbx.getExternalPhone('+12025550199')
    caller.speak(600)
    const heap = await page.context().newCDPSession(page)
    await heap.send('Performance.enable')
    const before = await countLeftovers(heap)
    const { ringing, sound } = await makeCalls(page, caller)
    const presence = await measurePresence(page, caller, colleagues)
    await pause(SETTLING_MS)
    const after = await countLeftovers(heap)
    const growth = after.map((count, index) => count - (before[index] ?? 0))
    return [
      createTimeMeasurement('INVITE to a ringing screen', ringing, 300),
      createTimeMeasurement('Accept to sound both ways', sound, 1000),
      presence,
      {
        label: `left behind by ${CALLS} calls`,
        value: `${growth[0]} audio nodes, ${growth[1]} connections, ${growth[2]} elements, ${growth[3]} listeners`,
        limit: 'nothing that grows with them',
        isWithin: growth.every(count => count < CALLS / 5),
      },
    ]
  } finally {
    await browser.close()
    await service.stop()
  }
}

async function makeCalls(page: Page, caller: ExternalPhone): Promise<{ ringing: number[]; sound: number[] }> {
  const ringing: number[] = []
  const sound: number[] = []
  for (let call = 0; call < CALLS; call++) {
    const calledAt = performance.now()
    void caller.call('anna')
    await waitForCall(page, 'RINGING')
    ringing.push(performance.now() - calledAt)
    const answeredAt = performance.now()
    await page.evaluate(() => window.phone.answerCall())
    if (call < HEARD_CALLS) {
      await waitForSound(page, caller)
      sound.push(performance.now() - answeredAt)
    }
    // The browser never releases a connection that is closed while it is being established.
    await page.waitForFunction(() => window.phone.isConnected(), undefined, { polling: 5 })
    caller.hangUp()
    await waitForCall(page, undefined)
  }
  return { ringing, sound }
}

async function measurePresence(
  page: Page,
  caller: ExternalPhone,
  colleagues: Colleague[],
): Promise<Measurement> {
  const count = () => page.evaluate(() => window.phone.countSound())
  void caller.call('anna')
  await waitForCall(page, 'RINGING')
  await page.evaluate(() => window.phone.answerCall())
  await waitForSound(page, caller)
  const before = await count()
  await page.evaluate(colleagues => window.phone.watch(colleagues), colleagues)
  await page.waitForFunction(count => window.phone.countPresences() === count, PRESENCES)
  const after = await count()
  caller.hangUp()
  const lost = after.lost - before.lost
  const concealedMs = after.concealedMs - before.concealedMs
  return {
    label: `${PRESENCES} presence entries learnt in a call`,
    value: `${lost} of ${after.packets - before.packets} packets lost, ${concealedMs.toFixed(0)} ms made up`,
    limit: '0 packets',
    isWithin: lost === 0,
  }
}

function addColleagues({ extensions }: Seed): Colleague[] {
  const [line] = extensions
  if (!line) throw new Error('The PBX has no extension.')
  const colleagues = Array.from({ length: PRESENCES }, (_, index) => ({
    id: 90_000 + index,
    name: `Colleague ${index}`,
    uuid: crypto.randomUUID(),
  }))
  extensions.push(
    ...colleagues.map(({ id, uuid }, index) => ({ ...line, id, number: `7${index}`, user_id: null, uuid })),
  )
  return colleagues
}

async function waitForCall(page: Page, status: string | undefined): Promise<void> {
  await page.waitForFunction(status => window.phone.calls()[0]?.status === status, status, { polling: 5 })
}

async function waitForSound(page: Page, caller: ExternalPhone): Promise<void> {
  await page.evaluate(() => window.phone.hears(600, 10_000))
  while (!caller.hears(500)) await pause(5)
}

async function countLeftovers(heap: CDPSession): Promise<number[]> {
  await heap.send('HeapProfiler.collectGarbage')
  const { metrics } = await heap.send('Performance.getMetrics')
  return ['AudioHandlers', 'RTCPeerConnections', 'Nodes', 'JSEventListeners'].map(
    name => metrics.find(metric => metric.name === name)?.value ?? 0,
  )
}

function createTimeMeasurement(label: string, times: number[], limit: number): Measurement {
  const time = median(times)
  return {
    label,
    value: `${time.toFixed(0)} ms, the slowest ${Math.max(...times).toFixed(0)}`,
    limit: `${limit} ms`,
    isWithin: time <= limit,
  }
}

function pause(milliseconds: number): Promise<void> {
  return new Promise(resolve => setTimeout(resolve, milliseconds))
}
