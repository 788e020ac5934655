// Whether the page still responds to its user while many events and log lines arrive.
import { resolve } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { build } from 'vite'
import { startLocalService } from '../../local-service/service'
import type { BenchContext, Measurement } from './stage'

const PBX_ID = 7
/**
 * Used here only for the label. The live page has a constant of its own, and the two must be
 * changed together.
 */
const SUBSCRIBERS = 50
/** A practice has many more threads than a page shows at a time. */
const THREADS = 500
/**
 * In five seconds this makes 500 frames, as many as there are threads.
 */
const FRAMES_PER_SECOND = 100
const LINES_PER_SECOND = 1000
const SECONDS = 5
const MAX_SEND_SECONDS = 30
const WARM_UP_ROUNDS = 2

const home = resolve(import.meta.dirname, '../..')

export async function measureEventLoad({ browser }: BenchContext): Promise<Measurement[]> {
  // The live page is a separate build, which must be complete before the service below serves it.
  await build({ configFile: resolve(home, 'vite.config.ts'), mode: 'live', logLevel: 'error' })
  const pages = resolve(home, 'dist/renderer-live')
  const service = await startLocalService({ pages })
  const page = await browser.newPage()
  try {
    await page.goto(service.webUrl)
    await page.evaluate(([tokens, pbxId]) => window.live.begin(tokens, pbxId), [
      service.accounts.signIn('anna'),
      PBX_ID,
    ] as const)
    // The call above can return before the realtime connection is open, and frames sent too early
    // would reach no subscriber.
    while (!service.realtime.connections.some(({ isOpen }) => isOpen)) await wait(10)
    const devTools = await page.context().newCDPSession(page)
    // Measures in CPU time of the thread instead of elapsed time, so that other programs on the
    // machine distort the share less.
    await devTools.send('Performance.enable', { timeDomain: 'threadTicks' })
    const readWorkS = async () => {
      const { metrics } = await devTools.send('Performance.getMetrics')
      // If the metric is missing, the share becomes NaN. A comparison with NaN is false, so the
      // limit counts as missed.
      return metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN
    }
    const readHeapMb = async () => {
      // Garbage is collected first, so that the heap shows what is still referenced and not what
      // merely awaits collection.
      await devTools.send('HeapProfiler.collectGarbage')
      return (await devTools.send('Runtime.getHeapUsage')).usedSize / 1e6
    }

    const workBefore = await readWorkS()
    const started = performance.now()
    for (let frame = 0; frame < FRAMES_PER_SECOND * SECONDS; frame++) {
      // The ids run from 0 to 499, while the subscribers wait for 0 to 49. So 50 of the 500 frames
      // change a component, and the rest only pass through the filters.
      const payload = { id: frame % THREADS }
      service.realtime.sendRaw(JSON.stringify({ eventType: 'ThreadUpdated', eventId: frame, payload }))
      // Each pause is reckoned from the start, so delays don't add up: frame 100 is due after
      // 1,000 ms. If the loop is late, it goes on without a pause.
      await wait(Math.max(0, started + (frame * 1000) / FRAMES_PER_SECOND - performance.now()))
    }
    // Both values are in seconds: 0.4 s of work during 5 s is a share of 0.08, or 8 %.
    const share = ((await readWorkS()) - workBefore) / SECONDS

    const findLongestStallMs = (linesPerSecond: number) =>
      page.evaluate(([lines, seconds]) => window.live.log(lines, seconds), [linesPerSecond, SECONDS] as const)
    // Counts the lines over all streams of the service, so the result doesn't depend on how they
    // are divided.
    const countArrived = () => [...service.cloudLog.streams.values()].flat().length
    // Within the first 10,000 lines, the heap grows once by 1.3 MB, and then stays the same.
    for (let round = 0; round < WARM_UP_ROUNDS; round++) {
      await findLongestStallMs(LINES_PER_SECOND)
      // Leaves time to send the lines of this round before the next begins.
      await wait(SECONDS * 1000)
    }
    const arrivedBefore = countArrived()
    // Read after the warm-up, so that its growth isn't counted as memory kept by the logging.
    const heapBefore = await readHeapMb()
    // On a busy machine, even an idle page is blocked now and then.
    const idleMs = await findLongestStallMs(0)
    const longestMs = await findLongestStallMs(LINES_PER_SECOND)
    const sendUntil = Date.now() + MAX_SEND_SECONDS * 1000
    // Lines that still wait to be sent take up memory, so the heap is read again only when 5,000
    // more have arrived or 30 seconds have passed.
    while (countArrived() < arrivedBefore + LINES_PER_SECOND * SECONDS && Date.now() < sendUntil)
      await wait(100)
    const growth = (await readHeapMb()) - heapBefore
    return [
      {
        label: `${FRAMES_PER_SECOND} realtime frames a second, ${SUBSCRIBERS} subscribers`,
        value: `${(share * 100).toFixed(1)} % of the main thread`,
        limit: '10 %',
        isWithin: share < 0.1,
      },
      {
        label: `${LINES_PER_SECOND} log lines a second for ${SECONDS} s`,
        value: `stall ${longestMs.toFixed(0)} ms, ${idleMs.toFixed(0)} without; ${growth.toFixed(1)} MB kept`,
        limit: '50 ms, 1 MB',
        isWithin: longestMs - idleMs < 50 && growth < 1,
      },
    ]
  } finally {
    await page.close()
    await service.stop()
  }
}
