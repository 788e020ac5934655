// Runs the entry file of a program with the stand-in as the module `electron`. `launch.ts` starts this script.
import Module, { createRequire, register } from 'node:module'
import { release } from 'node:os'
import { pathToFileURL } from 'node:url'
import { app } from './app'
import { getBrowserAndLoopbackPort } from './browser'
import { desktopControls } from './controls'
import * as electron from './electron'
import { type MessageToProgram, resolveMessageBox, sendToLauncher } from './launcher-messages'
import { electronVersion, entry, settings } from './program'
import { screen } from './screen'

const { machine } = settings

replaceElectronModule()
imitateElectronProcess()
process.on('message', handleMessage)
process.on('disconnect', () => app.exit())

const restoreMachine = simulateMachine()
await import(pathToFileURL(entry).href).catch(error => {
  console.error('The program failed to load:', error)
  process.exit(1)
})
restoreMachine()
const starting = getBrowserAndLoopbackPort()
// On a screen, the program positions its windows on the real displays.
if (!settings.headless) screen.setDisplays(await starting.then(({ browser }) => browser.readScreens()))
app.markReady()
sendToLauncher({ kind: 'ready' })

/**
 * Simulates another platform while the program loads, and returns the function that ends this. After that, Node.js
 * itself needs the real values.
 */
function simulateMachine(): () => void {
  const realPlatform = { platform: process.platform, arch: process.arch }
  const setPlatform = ({ platform, arch }: typeof realPlatform) => {
    Object.defineProperty(process, 'platform', { value: platform })
    Object.defineProperty(process, 'arch', { value: arch })
  }
  if (machine) setPlatform(machine)
  return () => setPlatform(realPlatform)
}

function replaceElectronModule(): void {
  const standIn = JSON.stringify(new URL('electron.ts', import.meta.url).href)
  const hook = `export const resolve = (name, context, next) =>
    name === 'electron' ? { url: ${standIn}, shortCircuit: true } : next(name, context)`
  register(`data:text/javascript,${encodeURIComponent(hook)}`)

  // CommonJS libraries load `electron` with `require`, and would get the package that only contains the path of the
  // binary.
  const path = createRequire(import.meta.url).resolve('electron')
  const loaded = Object.assign(new Module(path), { exports: electron, loaded: true })
  createRequire(import.meta.url).cache[path] = loaded
  // An installed program can't resolve the package, because it has no `node_modules` above it.
  const resolve = Reflect.get(Module, '_resolveFilename')
  const find = (name: string, ...rest: unknown[]) =>
    name === 'electron' ? path : Reflect.apply(resolve, Module, [name, ...rest])
  Reflect.set(Module, '_resolveFilename', find)
}

function imitateElectronProcess(): void {
  process.argv.splice(1, settings.resources ? 2 : 1)
  Object.defineProperty(process, 'type', { value: 'browser' })
  Object.defineProperty(process, 'getSystemVersion', { value: () => machine?.version ?? release() })
  Object.defineProperty(process, 'resourcesPath', { value: settings.resources ?? '' })
  Object.defineProperty(process, 'versions', { value: { ...process.versions, electron: electronVersion } })
  // `installer.cjs` terminates the process with this id.
  process.env.DESKTOP_PROGRAM = String(process.pid)
  // Writing fails once the launcher has ended. The program then ends, too.
  for (const output of [process.stdout, process.stderr]) output.on('error', () => process.exit(1))
  // As in Electron, an error in a handler doesn't end the program.
  process.on('uncaughtException', error => console.error('Uncaught exception in the program:', error))
  process.on('SIGTERM', () => app.quit())
  process.on('SIGINT', () => app.quit())
}

async function handleMessage(message: MessageToProgram): Promise<void> {
  if (message.kind === 'button-clicked') {
    resolveMessageBox(message.id, message.button)
    return
  }
  const { id, name, values } = message
  try {
    const value = await Reflect.apply(Reflect.get(desktopControls, name), undefined, values)
    sendToLauncher({ kind: 'result', id, value })
  } catch (error) {
    sendToLauncher({ kind: 'result', id, error: String(error) })
  }
}
