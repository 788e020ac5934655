// Opens the desktop app on this machine: on Electron where its program is there or can be had, else on Chromium.
import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { createBuilder } from 'vite'
import { findChromium } from '../desktop-stand-in/chromium/executable'
import { BUCKET, BUCKET_PATH } from '../local-service/releases/release-bucket'

const home = resolve(import.meta.dirname, '..')
/** Electron reads the program's name and version from the manifest in its folder. */
const shell = resolve(home, 'dist/shell')
const entry = resolve(shell, 'main.mjs')

/** Shows the pages of this address, and the releases of this service; undefined where the machine has no screen, or nothing to show them with. */
export async function openDesktopApp(webUrl: string, apiUrl: string): Promise<ChildProcess | undefined> {
  if (!hasScreen()) return undefined
  const electron = await findElectron()
  if (!electron && !findChromium()) return undefined
  await buildShell()
  const standIn = [
    resolve(home, 'node_modules/tsx/dist/cli.mjs'),
    resolve(home, 'desktop-stand-in/launch.ts'),
    entry,
  ]
  const [command, ...args] = electron ? [electron, shell] : [process.execPath, ...standIn]
  const deployment = {
    pages: webUrl,
    startupMessages: new URL('/startup-messages.json', webUrl).href,
    serverTime: webUrl,
    updates: { bucket: BUCKET, region: 'us-west-2', endpoint: apiUrl + BUCKET_PATH },
  }
  // The PBX of the local service has a certificate that nobody has signed.
  const options = ['--no-debug', '--ignore-certificate-errors']
  return spawn(command, [...args, ...options], {
    cwd: home,
    env: { ...process.env, VANTRI_DEPLOYMENT: JSON.stringify(deployment) },
    stdio: 'inherit',
  })
}

export async function buildShell(): Promise<void> {
  const builder = await createBuilder({
    configFile: resolve(home, 'shell/build.config.ts'),
    logLevel: 'warn',
  })
  await builder.buildApp()
}

function hasScreen(): boolean {
  return process.platform !== 'linux' || Boolean(process.env.DISPLAY ?? process.env.WAYLAND_DISPLAY)
}

/** The package comes without its program, and fetches it when it is first wanted. */
async function findElectron(): Promise<string | undefined> {
  const folder = resolve(home, 'node_modules/electron')
  const find = () => {
    const note = resolve(folder, 'path.txt')
    const program = existsSync(note) && resolve(folder, 'dist', readFileSync(note, 'utf8'))
    return program && existsSync(program) ? program : undefined
  }
  if (find()) return find()
  console.log('looking for Electron, which takes a while the first time')
  const fetching = spawn(process.execPath, [resolve(folder, 'install.js')], { stdio: 'ignore' })
  // Meanwhile the service of this process answers.
  await new Promise(done => fetching.on('close', done).on('error', done))
  return find()
}
