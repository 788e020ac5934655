// Starts a program on the stand-in, and lets a test control it.
import { mkdtempSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import type { Browser, Page } from 'playwright-core'
import { connectPlaywright } from './chromium/playwright'
import type { Controls } from './controls'
import { type LaunchOptions, Program } from './launch'
import type { MessageBox, MessageFromProgram } from './launcher-messages'

type ControlName = keyof Controls
type Remote<Name extends ControlName> = (
  ...values: Parameters<Controls[Name]>
) => Promise<Awaited<ReturnType<Controls[Name]>>>

/** An open message box. */
interface OpenBox extends MessageBox {
  /** Clicks the button with this label. */
  clickButton: (button: string) => void
}

const TIMEOUT_MS = 30_000

export async function startDesktopApp(options: LaunchOptions): Promise<DesktopApp> {
  const app = new DesktopApp(options)
  const code = await app.started
  if (code !== 'ready')
    throw new Error(`The program ended with code ${code} before it was ready:\n${app.output}`)
  return app
}

export class DesktopApp {
  /** Resolves to `ready`, or to the exit code if the program ends before it is ready. */
  readonly started: Promise<'ready' | number | null>
  /** Resolves to the exit code once the program and its browser have ended. */
  readonly ended: Promise<number | null>
  /** The complete output of the program. */
  output = ''
  /** The addresses that the program has opened with the system. */
  readonly openedExternally: string[] = []
  readonly #options: LaunchOptions
  readonly #program: Program
  readonly #pendingCalls = new Map<
    number,
    (message: Extract<MessageFromProgram, { kind: 'result' }>) => void
  >()
  readonly #boxes: OpenBox[] = []
  readonly #boxWaiters: ((box: OpenBox) => void)[] = []
  #lastCallId = 0
  #browser: { address: string; connected: Promise<Browser> } | undefined

  readonly windows = this.#createRemoteCall('windows')
  readonly focusWindow = this.#createRemoteCall('focusWindow')
  readonly leaveProgram = this.#createRemoteCall('leaveProgram')
  readonly foregroundProgram = this.#createRemoteCall('foregroundProgram')
  readonly moveWindow = this.#createRemoteCall('moveWindow')
  readonly closeWindow = this.#createRemoteCall('closeWindow')
  readonly menu = this.#createRemoteCall('menu')
  readonly clickMenuItem = this.#createRemoteCall('clickMenuItem')
  readonly contextMenu = this.#createRemoteCall('contextMenu')
  readonly clickContextMenuItem = this.#createRemoteCall('clickContextMenuItem')
  readonly shortcuts = this.#createRemoteCall('shortcuts')
  readonly pressShortcut = this.#createRemoteCall('pressShortcut')
  readonly reserveShortcut = this.#createRemoteCall('reserveShortcut')
  readonly readClipboard = this.#createRemoteCall('readClipboard')
  readonly writeClipboard = this.#createRemoteCall('writeClipboard')
  readonly notifications = this.#createRemoteCall('notifications')
  readonly clickNotification = this.#createRemoteCall('clickNotification')
  readonly dockBounces = this.#createRemoteCall('dockBounces')
  readonly setDisplays = this.#createRemoteCall('setDisplays')
  readonly movePointer = this.#createRemoteCall('movePointer')
  readonly setMicrophoneAccess = this.#createRemoteCall('setMicrophoneAccess')
  readonly setDarkDesktop = this.#createRemoteCall('setDarkDesktop')
  readonly fire = this.#createRemoteCall('fire')
  readonly fireOnWindow = this.#createRemoteCall('fireOnWindow')
  /** Quits the program as a user would. `ended` resolves when it has ended. */
  readonly quit = this.#createRemoteCall('quit')

  constructor(options: LaunchOptions) {
    const appData = options.appData ?? mkdtempSync(join(tmpdir(), 'desktop-app-'))
    this.#options = { ...options, appData }
    this.#program = new Program(this.#options, { headless: true, debugging: true })
    this.#program.on('output', text => {
      this.output += text
    })
    this.#program.on('stopped', () => this.#rejectPendingCalls())
    this.ended = this.#program.ended.finally(
      () => options.appData ?? rm(appData, { recursive: true, maxRetries: 5 }),
    )
    const ready = new Promise<'ready'>(resolve =>
      this.#program.on('message', message => this.#handleMessage(message, () => resolve('ready'))),
    )
    this.started = Promise.race([ready, this.ended])
  }

  get pid(): number | undefined {
    return this.#program.pid
  }

  /** The resources folder of an installed program. */
  get resources(): string {
    return this.#options.resources ?? ''
  }

  /**
   * Resolves to the page of a window. `window` is the id of the window or a part of its address; the default is the
   * first window. Playwright can't click in a window that is hidden.
   */
  async page(window: number | string = ''): Promise<Page> {
    for (const start = Date.now(); Date.now() - start < TIMEOUT_MS; await pause(50)) {
      // No program responds during a restart.
      const page = await this.#findWindow(window).catch(() => undefined)
      if (page) return page
    }
    throw new Error(`There is no window ${window}`)
  }

  /** Resolves to the oldest message box that no earlier call has returned. Waits for one if necessary. */
  nextBox(): Promise<OpenBox> {
    const box = this.#boxes.shift()
    return box ? Promise.resolve(box) : new Promise(resolve => this.#boxWaiters.push(resolve))
  }

  /** Launches the program a second time with the same data folder, and waits until that instance has ended. */
  async launchAgain(...args: string[]): Promise<{ code: number | null; output: string }> {
    const second = new DesktopApp({ ...this.#options, args })
    const code = await second.ended
    return { code, output: second.output }
  }

  /** Starts the program again with the same data folder, after it has ended. */
  startAgain(...args: string[]): DesktopApp {
    return new DesktopApp({ ...this.#options, args })
  }

  /** Ends the program immediately, like a crash. */
  async kill(): Promise<void> {
    this.#program.kill()
    await this.ended
  }

  #createRemoteCall<Name extends ControlName>(name: Name): Remote<Name> {
    return (...values) =>
      new Promise((resolve, reject) => {
        const id = ++this.#lastCallId
        this.#pendingCalls.set(id, ({ value, error }) =>
          error === undefined
            ? resolve(value as Awaited<ReturnType<Controls[Name]>>)
            : reject(new Error(error)),
        )
        if (!this.#program.sendMessage({ kind: 'call', id, name, values })) this.#rejectPendingCalls()
      })
  }

  /** Rejects all pending calls, because the program has ended. */
  #rejectPendingCalls(): void {
    for (const [id, handleResult] of this.#pendingCalls)
      handleResult({ kind: 'result', id, error: 'The program has ended' })
    this.#pendingCalls.clear()
  }

  #handleMessage(message: MessageFromProgram, onReady: () => void): void {
    switch (message.kind) {
      case 'ready':
        onReady()
        break
      case 'result':
        this.#pendingCalls.get(message.id)?.(message)
        this.#pendingCalls.delete(message.id)
        break
      case 'open':
        this.openedExternally.push(message.url)
        break
      case 'box': {
        const clickButton = (button: string) => {
          const index = message.box.buttons.indexOf(button)
          if (index < 0) throw new Error(`The box has no button ${button}`)
          this.#program.closeMessageBox(message, index)
        }
        const box = { ...message.box, clickButton }
        const waiter = this.#boxWaiters.shift()
        if (waiter) waiter(box)
        else this.#boxes.push(box)
      }
    }
  }

  async #findWindow(target: number | string): Promise<Page | undefined> {
    const windows = await this.windows()
    const window = windows.find(({ id, url }) =>
      typeof target === 'number' ? id === target : url.includes(target),
    )
    return window?.url ? this.#findPage(window.targetId) : undefined
  }

  async #findPage(targetId: string): Promise<Page | undefined> {
    const address = await this.#createRemoteCall('debuggingAddress')()
    // A restarted program has a new browser.
    if (this.#browser?.address !== address) this.#browser = { address, connected: connectPlaywright(address) }
    const browser = await this.#browser.connected
    for (const context of browser.contexts()) {
      for (const page of context.pages()) {
        const session = await context.newCDPSession(page)
        const { targetInfo } = await session.send('Target.getTargetInfo')
        await session.detach()
        if (targetInfo.targetId === targetId) return page
      }
    }
    return undefined
  }
}
