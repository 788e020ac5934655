// The desktop shell: how soon it loads its page, what live calls cost it and how soon the popup shows one.
import { mkdtemp, readdir, rm, stat, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import type { Page } from '@playwright/test'
import { type DesktopApp, startDesktopApp } from '../../desktop-stand-in/desktop-app'
import { BUNDLE_ORIGIN, handleBundleRequest } from '../../shell/bundle'
import { installApp } from '../../stage/installed-app'
import { buildShell } from '../desktop'
import { type BenchContext, type Measurement, median } from './stage'

const STARTS = 5
const WRITES_PER_SECOND = 100
const SECONDS = 5
const POPUPS = 15
const READS = 15

/** An address that neither responds nor rejects a connection. */
const SILENT_HOST = 'http://192.0.2.1/'

/**
 * The source of a script that starts the shell and measures how much processor time the shell's own code uses: first
 * until it opens a page, then on request. The work of the stand-in for Electron does not count.
 */
const OBSERVER = `
import { Session } from 'node:inspector/promises'
import { BrowserWindow, ipcMain } from 'electron'
const session = new Session()
session.connect()
await session.post('Profiler.enable')
await session.post('Profiler.start')

async function readOwnWork() {
  const { profile } = await session.post('Profiler.stop')
  await session.post('Profiler.start')
  const own = new Set()
  const nodes = new Map(profile.nodes.map(node => [node.id, node]))
  const mark = (node, isCalledByShell) => {
    const { url } = node.callFrame
    const isOwn = url === '' || url.startsWith('node:') ? isCalledByShell : url.endsWith('/shell/main.mjs')
    if (isOwn) own.add(node.id)
    for (const id of node.children ?? []) mark(nodes.get(id), isOwn)
  }
  mark(profile.nodes[0], false)
  const time = profile.samples.reduce((sum, id, index) => sum + (own.has(id) ? profile.timeDeltas[index] : 0), 0)
  return time / 1000
}

const { loadURL } = BrowserWindow.prototype
BrowserWindow.prototype.loadURL = function (...values) {
  BrowserWindow.prototype.loadURL = loadURL
  readOwnWork().then(time => console.log('own work: ' + time))
  return loadURL.apply(this, values)
}
ipcMain.handle('work', async () => ({ own: await readOwnWork(), all: process.cpuUsage() }))
await import('./main.mjs')
`

const PAGE =
  '<!doctype html><title>Measured page</title><script>vantri.popupWindow.sendCallPopSetting("{}")</script>'

export async function measureShell(bench: BenchContext): Promise<Measurement[]> {
  await buildShell()
  const home = await mkdtemp(join(tmpdir(), 'measured-'))
  const start = async (manifest: Record<string, unknown> = {}): Promise<DesktopApp> => {
    const { entry, resources } = await installApp(home, { page: PAGE, service: bench.service, manifest })
    const observer = join(dirname(entry), 'observer.mjs')
    await writeFile(observer, OBSERVER)
    return startDesktopApp({ entry: observer, resources, appData: home })
  }
  try {
    return [
      compare('shell before its first page', await timeStarts(start), 150),
      compare('the same without a network', await timeStarts(() => start({ deployment: OFFLINE })), 150),
      compare('largest file of the bundle', await timeBundle(bench.bundle), 5),
      ...(await measureCalls(await start())),
    ]
  } finally {
    await rm(home, { recursive: true, maxRetries: 5 })
  }
}

const OFFLINE = {
  startupMessages: SILENT_HOST,
  serverTime: SILENT_HOST,
  updates: { bucket: 'silent', region: 'us-west-2', endpoint: SILENT_HOST.slice(0, -1), signatureCheck: '' },
}

function compare(label: string, time: number, limit: number): Measurement {
  return { label, value: `${time.toFixed(1)} ms`, limit: `${limit} ms`, isWithin: time <= limit }
}

async function timeStarts(start: () => Promise<DesktopApp>): Promise<number> {
  const times: number[] = []
  for (let round = 0; round < STARTS; round++) {
    const app = await start()
    await app.page()
    times.push(Number(/own work: ([\d.]+)/.exec(app.output)?.[1]))
    await app.kill()
  }
  return median(times)
}

/** Returns how long the largest file of the build takes to load. */
async function timeBundle(root: string): Promise<number> {
  const names = await readdir(join(root, 'assets'))
  const files = await Promise.all(
    names.map(async name => ({ name, size: (await stat(join(root, 'assets', name))).size })),
  )
  const [largest] = files.sort((a, b) => b.size - a.size)
  const times: number[] = []
  for (let round = 0; round < READS; round++) {
    const startedAt = performance.now()
    await handleBundleRequest(`${BUNDLE_ORIGIN}/assets/${largest?.name}`, { root, isVerbose: false })
    times.push(performance.now() - startedAt)
  }
  return median(times)
}

const percent = (share: number) => `${(share * 100).toFixed(1)} %`

async function measureCalls(app: DesktopApp): Promise<Measurement[]> {
  const main = await app.page()
  const popup = await app.page('/popup')
  const { own, all } = await measureWrites(main)
  const delay = await timePopup(main, popup)
  await app.kill()
  return [
    {
      label: `${WRITES_PER_SECOND} writes a second of a list of 50 calls`,
      value: `${percent(own)} of a core, ${percent(all)} with the stand-in`,
      limit: '5 %',
      isWithin: own <= 0.05,
    },
    compare('popup visible after the call is written', delay, 150),
  ]
}

/** Returns the shares of a core that one second of writes uses: for the shell alone, and with the stand-in's copies. */
async function measureWrites(main: Page) {
  const readWork = () => main.evaluate(() => Object(window.vantri).invoke('work'))
  const before = await readWork()
  await main.evaluate(writeCalls, [WRITES_PER_SECOND * SECONDS, SECONDS])
  const after = await readWork()
  const all = after.all.user + after.all.system - before.all.user - before.all.system
  return { own: after.own / (SECONDS * 1000), all: all / (SECONDS * 1_000_000) }
}

/** Runs in the page. Spreads the writes evenly over the seconds, each with another change. */
async function writeCalls([writes = 0, seconds = 0]: number[]): Promise<void> {
  const calls = Array.from({ length: 50 }, () => ({
    callUuid: crypto.randomUUID(),
    status: 'CONNECTED',
    number: '+15551234567',
    name: 'Ann Lee',
    startTime: new Date(),
    isOnHold: false,
    isMuted: false,
    callSource: 'softphone',
    direction: 'outbound',
  }))
  const startedAt = performance.now()
  for (let write = 1; write <= writes; write++) {
    Object(calls[write % 50]).isMuted = write % 100 < 50
    Object(window.vantri).sharedVariables.setValue('CallList', calls)
    await new Promise(resolve =>
      setTimeout(resolve, startedAt + (write * seconds * 1000) / writes - performance.now()),
    )
  }
}

/** Returns the time from writing a ringing call in the main window until the page of the popup becomes visible. */
async function timePopup(main: Page, popup: Page): Promise<number> {
  const call = { callUuid: 'a', status: 'RINGING', direction: 'inbound', callSource: 'softphone' }
  const times: number[] = []
  // A page whose window was never shown reports that it is visible.
  await write(main, [call])
  for (let round = 0; round < POPUPS; round++) {
    await write(main, [])
    // A hidden page renders no frames, so the condition is polled.
    await popup.waitForFunction(() => document.visibilityState === 'hidden', undefined, { polling: 50 })
    const visibleAt = popup.evaluate(
      () =>
        new Promise<number>(resolve =>
          document.addEventListener('visibilitychange', () => resolve(Date.now()), { once: true }),
        ),
    )
    const writtenAt = await write(main, [call])
    times.push((await visibleAt) - writtenAt)
  }
  return median(times)
}

const write = (page: Page, calls: object[]) =>
  page.evaluate(list => {
    Object(window.vantri).sharedVariables.setValue('CallList', list)
    return Date.now()
  }, calls)
