// Opens the desktop app on this machine: with Electron if it is installed or can be downloaded, else with Chromium.
import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { createBuilder } from 'vite'
import { findChromium } from '../desktop-stand-in/chromium/executable'
import { BUCKET_NAME, BUCKET_PATH } from '../local-service/releases/release-bucket'

const home = resolve(import.meta.dirname, '..')
/** Electron reads the app's name and version from the `package.json` in this folder. */
const shell = resolve(home, 'dist/shell')
const entry = resolve(shell, 'main.mjs')

/** Opens the app for these addresses. If that is impossible, prints the reason and returns undefined. */
export async function openDesktopApp(webUrl: string, apiUrl: string): Promise<ChildProcess | undefined> {
  if (!hasScreen()) {
    console.log('No screen found. Open the address in a browser.')
    return undefined
  }
  const electron = await findElectron()
  if (!electron && !findChromium()) {
    console.log(
      'The desktop app needs Electron, which could not be downloaded, or Chromium. Install Chromium, Chrome or Edge, ' +
        'or set CHROMIUM_PATH to the path of its program. Until then, open the address in a browser.',
    )
    return undefined
  }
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
    updates: { bucket: BUCKET_NAME, region: 'us-west-2', endpoint: apiUrl + BUCKET_PATH },
  }
  // The certificate of the local PBX is signed by no authority.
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

/** Returns the path of Electron's program, which its package downloads on first use. */
async function findElectron(): Promise<string | undefined> {
  const folder = resolve(home, 'node_modules/electron')
  const find = () => {
    const note = resolve(folder, 'path.txt')
    const program = existsSync(note) && resolve(folder, 'dist', readFileSync(note, 'utf8'))
    return program && existsSync(program) ? program : undefined
  }
  if (find()) return find()
  console.log('Looking for Electron, which takes a while the first time …')
  const fetching = spawn(process.execPath, [resolve(folder, 'install.js')], { stdio: 'ignore' })
  // The local service in this process keeps responding while the download runs.
  await new Promise(done => fetching.on('close', done).on('error', done))
  return find()
}
