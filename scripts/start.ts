// `npm start`: the desktop app against the local service, on this machine alone. Without a screen, or anything to show
// it with, the printed address serves. PORT sets its port, NO_WINDOW=1 keeps it from opening anything, `--dev` reloads
// what is edited.
import type { ChildProcess } from 'node:child_process'
import { existsSync, renameSync, rmSync } from 'node:fs'
import { resolve } from 'node:path'
import { build, createServer } from 'vite'
import { pointAtLocalService } from '../local-service/deployment'
import { type LocalService, startLocalService } from '../local-service/service'
import deploymentSettings from '../renderer/core/platform/deployment.json'
import { openDesktopApp } from './desktop'

const home = resolve(import.meta.dirname, '..')
const port = Number(process.env.PORT ?? 0)
const pages = resolve(home, 'dist/renderer-development')
const project = {
  configFile: resolve(home, 'vite.config.ts'),
  mode: 'development',
  logLevel: 'warn',
} as const

const isDevelopment = process.argv.includes('--dev')
if (!isDevelopment) await buildPages()
const service = await startWithPhone()
const address = isDevelopment ? await serveWhatIsEdited() : `${service.webUrl}/`

let app: ChildProcess | undefined
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, async () => {
    app?.kill()
    await service.stop()
    process.exit(0)
  })
}

const { username, password } = service.people.find('anna')
console.log(`control page of the local service: ${service.apiUrl}/`)
console.log(`open ${address}  sign in as ${username} with ${password}`)

if (!process.env.NO_WINDOW) app = await openDesktopApp(address, service.apiUrl)
app?.on('error', console.error)
app?.on('close', () => console.log(`the desktop app has ended; ${address} stays until Ctrl+C`))

/** Aside, and then in one step to its place: an earlier run may still show what is there. */
async function buildPages(): Promise<void> {
  const aside = `${pages}-${process.pid}`
  const former = `${aside}-former`
  try {
    await build({ ...project, build: { outDir: aside } })
    if (existsSync(pages)) renameSync(pages, former)
    renameSync(aside, pages)
  } finally {
    for (const folder of [aside, former]) rmSync(folder, { recursive: true, force: true })
  }
}

/** Softphones look for their PBX at one port only: when another run has it, this one does without. */
async function startWithPhone(): Promise<LocalService> {
  const options = { pages, webPort: isDevelopment ? 0 : port, hasSupportChat: true }
  try {
    const started = await startLocalService({ ...options, pbxHost: '127.0.0.1' })
    console.log(`to use the phone, let the browser trust ${started.pbx.url.replace('wss:', 'https:')} once`)
    return started
  } catch (error) {
    if (!isPortTaken(error)) throw error
    const started = await startLocalService(options)
    console.log('no phone here: another run on this machine has its port')
    return started
  }
}

function isPortTaken(error: unknown): boolean {
  return error instanceof Error && 'code' in error && error.code === 'EADDRINUSE'
}

/** The pages from their sources, reloaded at every change, against the same service. */
async function serveWhatIsEdited(): Promise<string> {
  const server = await createServer({ ...project, server: { host: 'localhost', port } })
  await server.listen()
  const url = server.resolvedUrls?.local[0]
  if (!url) throw new Error('The development server has no address.')
  const addresses = { ...service.addresses, webUrl: url.replace(/\/$/, '') }
  process.env.DEPLOYMENT_SETTINGS = JSON.stringify(
    pointAtLocalService(deploymentSettings, addresses, { hasSupportChat: true }),
  )
  return url
}
