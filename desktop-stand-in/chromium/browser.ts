// The one Chromium process of an app and its windows.
import { type Connection, connectToChromium, type Session } from './connection'

export interface Bounds {
  x: number
  y: number
  width: number
  height: number
}

/** A page that waits to be told what it needs before it runs. */
export interface OpenedPage {
  session: Session
  targetId: string
}

/** What the browser as a whole tells about one page. */
interface PageWatcher {
  opened: (popup: OpenedPage) => void
  gone: () => void
}

interface BrowserOptions {
  executable: string
  profile: string
  /** Without a screen: windows are of any size, and the program says which of them has the focus. */
  headless: boolean
  /** Whether other programs on this machine may drive the pages. */
  debugging: boolean
  switches: Record<string, string>
}

export class Browser {
  readonly headless: boolean
  readonly ended: Promise<unknown>
  readonly session: Session
  readonly watchers = new Map<string, PageWatcher>()
  readonly #connection: Connection
  readonly #arrived = new Map<string, OpenedPage>()
  readonly #awaited = new Map<string, (opened: OpenedPage) => void>()

  private constructor(connection: Connection, headless: boolean) {
    this.#connection = connection
    this.session = connection.browser
    this.ended = connection.ended
    this.headless = headless
  }

  static async start(options: BrowserOptions): Promise<Browser> {
    const connection = await connectToChromium(options.executable, composeSwitches(options))
    const browser = new Browser(connection, options.headless)
    await browser.#follow()
    return browser
  }

  async open({ x, y, width, height }: Bounds, minimized: boolean): Promise<OpenedPage> {
    const windowState = minimized ? 'minimized' : 'normal'
    const place = { left: x, top: y, width, height, windowState } as const
    const { targetId } = await this.session.send('Target.createTarget', {
      url: 'about:blank',
      newWindow: true,
      ...place,
    })
    const arrived = this.#arrived.get(targetId)
    this.#arrived.delete(targetId)
    return arrived ?? new Promise(resolve => this.#awaited.set(targetId, resolve))
  }

  async #follow(): Promise<void> {
    this.session.on('Target.attachedToTarget', ({ sessionId, targetInfo: { targetId, openerId } }) => {
      const opened = { session: this.#connection.session(sessionId), targetId }
      const awaited = this.#awaited.get(targetId)
      this.#awaited.delete(targetId)
      if (awaited) awaited(opened)
      else if (openerId) this.watchers.get(openerId)?.opened(opened)
      else this.#arrived.set(targetId, opened)
    })
    this.session.on('Target.targetDestroyed', ({ targetId }) => {
      this.watchers.get(targetId)?.gone()
      this.watchers.delete(targetId)
    })
    const filter = [{ type: 'page' }]
    await this.session.send('Target.setDiscoverTargets', { discover: true, filter })
    const attach = { autoAttach: true, waitForDebuggerOnStart: true, flatten: true, filter }
    await this.session.send('Target.setAutoAttach', attach)
  }
}

/** Each starts a process or a download of its own; without them Chromium takes half the time to come up. */
const UNUSED_FEATURES = [
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'SpareRendererForSitePerProcess',
  'OptimizationHints',
  'Translate',
]

function composeSwitches({ profile, headless, debugging, switches }: BrowserOptions): string[] {
  const all: Record<string, string> = {
    'user-data-dir': profile,
    'remote-debugging-pipe': '',
    'no-startup-window': '',
    'no-first-run': '',
    'no-default-browser-check': '',
    'disable-background-networking': '',
    'disable-component-update': '',
    'disable-extensions': '',
    'disable-sync': '',
    'disable-popup-blocking': '',
    'password-store': 'basic',
    'use-mock-keychain': '',
    'autoplay-policy': 'no-user-gesture-required',
    ...(headless && { headless: 'new', 'use-fake-device-for-media-stream': '' }),
    ...(debugging && { 'remote-debugging-port': '0' }),
    ...(process.getuid?.() === 0 && { 'no-sandbox': '' }),
    ...switches,
    'disable-features': [...UNUSED_FEATURES, switches['disable-features']].filter(Boolean).join(),
  }
  return Object.entries(all).map(([name, value]) => (value ? `--${name}=${value}` : `--${name}`))
}
