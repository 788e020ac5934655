// Replaces Electron's `app`: the life cycle of the program.
import { EventEmitter, once } from 'node:events'
import type { App, CommandLine, Dock } from 'electron'
import { sendToLauncher } from './launcher-messages'
import { getPath, setPath } from './paths'
import { emitAndCheckIfAllowed } from './preventable-events'
import { electronVersion, manifest, programFolder, settings } from './program'
import { SingleInstance } from './single-instance'

interface OpenWindow {
  close(): void
  destroy(): void
}

export const existingWindows = new Set<OpenWindow>()

type SupportedFunction =
  | 'quit'
  | 'exit'
  | 'relaunch'
  | 'isReady'
  | 'whenReady'
  | 'focus'
  | 'hide'
  | 'show'
  | 'getAppPath'
  | 'getPath'
  | 'setPath'
  | 'getVersion'
  | 'getName'
  | 'setName'
  | 'getLocale'
  | 'isPackaged'
  | 'name'
  | 'userAgentFallback'
  | 'runningUnderARM64Translation'
  | 'requestSingleInstanceLock'
  | 'hasSingleInstanceLock'
  | 'releaseSingleInstanceLock'
  | 'setAppUserModelId'
  | 'setAsDefaultProtocolClient'
  | 'setAboutPanelOptions'
  | 'showAboutPanel'

class Application extends EventEmitter implements Pick<App, SupportedFunction> {
  readonly isPackaged = settings.resources !== undefined
  readonly runningUnderARM64Translation = false
  readonly commandLine = new Switches()
  readonly dock = new DockIcon()
  name = manifest.productName ?? manifest.name ?? 'Electron'
  userAgentFallback = `Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) ${this.name.replaceAll(' ', '')}/${this.getVersion()} Electron/${electronVersion} Safari/537.36`

  #isReady = false
  #state: 'running' | 'quitting' | 'exiting' = 'running'
  #lock: SingleInstance | undefined

  // --- properties -----------------------------------------------------------------------------------------

  getName = () => this.name
  setName(name: string): void {
    this.name = name
  }
  getVersion(): string {
    return manifest.version ?? electronVersion
  }
  getLocale = () => settings.language ?? 'en-US'
  getAppPath = () => programFolder
  getPath: App['getPath'] = name => getPath(name, this.name)
  setPath = setPath
  getFileIcon = async () => ({ isEmpty: () => true })

  // --- start and end --------------------------------------------------------------------------------------

  isReady = () => this.#isReady
  async whenReady(): Promise<void> {
    if (!this.isReady()) await once(this, 'ready')
  }

  markReady(): void {
    if (this.#state === 'exiting') return
    this.#isReady = true
    this.emit('ready', {}, {})
  }

  quit(): void {
    if (this.#state !== 'running') return
    this.#state = 'quitting'
    if (!emitAndCheckIfAllowed(this, 'before-quit')) this.#state = 'running'
    else if (existingWindows.size === 0) this.#finishQuit()
    else for (const window of [...existingWindows]) window.close()
  }

  exit(code = 0): void {
    this.#state = 'exiting'
    for (const window of [...existingWindows]) window.destroy()
    this.#exitProcess(code)
  }

  /**
   * Starts the program again once it has quit. Without `args`, the next run gets the arguments of this one. In a run
   * from source, they start with the path of the program.
   */
  relaunch({ args = process.argv.slice(1) }: { args?: string[] } = {}): void {
    sendToLauncher({ kind: 'relaunch', arguments: args })
  }

  /** Cancels a quit because a window doesn't close. */
  cancelQuit(): void {
    if (this.#state === 'quitting') this.#state = 'running'
  }

  handleWindowClosed(window: OpenWindow): void {
    existingWindows.delete(window)
    if (existingWindows.size > 0 || this.#state === 'exiting') return
    if (this.#state === 'quitting') this.#finishQuit()
    else if (!this.emit('window-all-closed')) this.quit()
  }

  #finishQuit(): void {
    if (emitAndCheckIfAllowed(this, 'will-quit')) this.#exitProcess(0)
    else this.#state = 'running'
  }

  #exitProcess(code: number): void {
    this.#state = 'exiting'
    this.emit('quit', {}, code)
    this.#lock?.release()
    // The caller's synchronous code still runs, but none of its pending callbacks.
    queueMicrotask(() => process.exit(code))
  }

  // --- single instance ------------------------------------------------------------------------------------

  requestSingleInstanceLock(additionalData: Record<string, unknown> = {}): boolean {
    this.#lock ??= new SingleInstance(this.getPath('userData'))
    const launch = { commandLine: process.argv, workingFolder: process.cwd(), additionalData }
    return this.#lock.acquire(launch, async ({ commandLine, workingFolder, additionalData }) => {
      await this.whenReady()
      this.emit('second-instance', {}, commandLine, workingFolder, additionalData)
    })
  }
  hasSingleInstanceLock = () => this.#lock?.isHeld ?? false
  releaseSingleInstanceLock(): void {
    this.#lock?.release()
  }

  // --- integration with the desktop -----------------------------------------------------------------------

  focus(): void {}
  hide(): void {}
  show(): void {}
  /** In Electron this function exists only on Windows. */
  setAppUserModelId(): void {
    if (process.platform !== 'win32') throw new TypeError('app.setAppUserModelId is not a function')
  }
  setAsDefaultProtocolClient = () => true
  setAboutPanelOptions(): void {}
  showAboutPanel(): void {}
}

class Switches
  implements Pick<CommandLine, 'appendSwitch' | 'hasSwitch' | 'getSwitchValue' | 'removeSwitch'>
{
  /** The switches of the command line and those that the program adds. The browser gets all of them. */
  readonly all: Record<string, string> = Object.fromEntries(
    process.argv
      .filter(argument => argument.startsWith('--'))
      .map(entry => [entry.slice(2).replace(/=.*/s, ''), entry.replace(/^[^=]*=?/s, '')]),
  )

  appendSwitch(name: string, value = ''): void {
    this.all[name] = value
  }
  hasSwitch = (name: string) => name in this.all
  getSwitchValue = (name: string) => this.all[name] ?? ''
  removeSwitch(name: string): void {
    delete this.all[name]
  }
}

class DockIcon implements Pick<Dock, 'bounce' | 'cancelBounce' | 'setBadge' | 'getBadge' | 'show' | 'hide'> {
  /** The type of each bounce of the icon, by the id of the bounce. */
  readonly bounces = new Map<number, string>()
  #badge = ''
  #lastBounce = 0

  bounce(type = 'informational'): number {
    this.#lastBounce += 1
    this.bounces.set(this.#lastBounce, type)
    return this.#lastBounce
  }
  cancelBounce(id: number): void {
    this.bounces.delete(id)
  }
  setBadge(text: string): void {
    this.#badge = text
  }
  getBadge = () => this.#badge
  async show(): Promise<void> {}
  hide(): void {}
}

export const app = new Application()
