// How soon the desktop app quits after starting the installer of an update. The installer soon kills an app that still
// runs.
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { startDesktopApp } from '../../desktop-stand-in/desktop-app'
import releases from '../../local-service/records/releases'
import { installApp, WINDOWS_MACHINE } from '../../stage/installed-app'
import { buildShell } from '../desktop'
import { type BenchContext, type Measurement, median } from './stage'

const ROUNDS = 3
const LIMIT_MS = 1_000

const PAGE = `<!doctype html><title>Measured page</title><script>
  vantri.receive('update:downloaded', () => vantri.updates.quitAndInstall())
  vantri.updates.getLastOutcome().then(outcome => outcome || vantri.updates.check())
</script>`

export async function measureQuitForUpdate(bench: BenchContext): Promise<Measurement[]> {
  await buildShell()
  bench.service.get(releases).bucket.release('99.0.0')
  const times: number[] = []
  for (let round = 0; round < ROUNDS; round++) times.push(await timeEnd(bench))
  const time = median(times)
  const value = `${time.toFixed(0)} ms`
  return [
    {
      label: "app gone after its installer's start",
      value,
      limit: `${LIMIT_MS} ms`,
      isWithin: time <= LIMIT_MS,
    },
  ]
}

async function timeEnd({ service }: BenchContext): Promise<number> {
  const home = await mkdtemp(join(tmpdir(), 'updated-'))
  try {
    const installed = await installApp(home, { page: PAGE, service, headset: home })
    const app = await startDesktopApp({
      ...installed,
      appData: home,
      machine: WINDOWS_MACHINE,
      env: { XDG_CACHE_HOME: join(home, 'cache') },
    })
    const { pid } = app
    while (app.pid === pid) await new Promise(resolve => setTimeout(resolve, 50))
    await app.kill()
    return JSON.parse(await readFile(join(installed.resources, 'installers'), 'utf8')).waitedMs
  } finally {
    await rm(home, { recursive: true, maxRetries: 5 })
  }
}
