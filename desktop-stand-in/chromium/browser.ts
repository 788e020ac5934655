// Controls the Chromium process that shows all windows of the program.
import { type Connection, type Session, startChromium } from './connection'

export interface Bounds {
  x: number
  y: number
  width: number
  height: number
}

/** A new page. It is paused until it has been configured. */
export interface OpenedPage {
  session: Session
  targetId: string
}

/** Callbacks for events of a page that only the browser reports. */
interface PageWatcher {
  onWindowOpened: (popup: OpenedPage) => void
  onClosed: () => void
}

interface BrowserOptions {
  executable: string
  profile: string
  /** Runs without a screen. Windows can then have any size, and the program sets the focus. */
  headless: boolean
  /** Whether other programs on this computer can control the pages. */
  debugging: boolean
  switches: Record<string, string>
}

const FIRST_PAGE = 'first page'
export const EMPTY_PAGE_DATA_URL = 'data:text/html,'

export class Browser {
  readonly headless: boolean
  readonly ended: Promise<unknown>
  readonly session: Session
  readonly watchers = new Map<string, PageWatcher>()
  readonly #connection: Connection
  readonly #openedPages = new Map<string, OpenedPage>()
  readonly #expectedPages = new Map<string, (opened: OpenedPage) => void>()
  readonly #pages = new Map<string, OpenedPage>()
  /** On a screen, Chromium opens a window when it starts. The first window of the program uses it. */
  readonly #firstPage: Promise<OpenedPage> | undefined
  #isFirstPageUsed = false

  private constructor(connection: Connection, headless: boolean) {
    this.#connection = connection
    this.session = connection.browser
    this.ended = connection.ended
    this.headless = headless
    if (!headless) this.#firstPage = this.#waitForPage(FIRST_PAGE)
  }

  static async start(options: BrowserOptions): Promise<Browser> {
    const connection = await startChromium(options.executable, createSwitches(options))
    const browser = new Browser(connection, options.headless)
    await browser.#watchPages()
    return browser
  }

  async open(bounds: Bounds, minimized: boolean): Promise<OpenedPage> {
    const first = this.#firstPage
    if (!first) return this.#create(bounds, minimized)
    if (!this.#isFirstPageUsed) {
      this.#isFirstPageUsed = true
      return first
    }
    await first
    const [opener] = this.#pages.values()
    return opener ? this.#openFrom(opener, bounds) : this.#create(bounds, minimized)
  }

  /** Returns the displays of this computer, with the work area of each. */
  async readScreens(): Promise<{ bounds: Bounds; workArea: Bounds }[]> {
    const page = await this.#firstPage
    if (!page) return []
    const { screenInfos } = await page.session.send('Emulation.getScreenInfos')
    return screenInfos.map(({ left: x, top: y, width, height, ...screen }) => ({
      bounds: { x, y, width, height },
      workArea: {
        x: screen.availLeft,
        y: screen.availTop,
        width: screen.availWidth,
        height: screen.availHeight,
      },
    }))
  }

  async #create({ x, y, width, height }: Bounds, minimized: boolean): Promise<OpenedPage> {
    const windowState = minimized ? 'minimized' : 'normal'
    const windowBounds = { left: x, top: y, width, height, windowState } as const
    const created = await this.session.send('Target.createTarget', {
      url: 'about:blank',
      newWindow: true,
      ...windowBounds,
    })
    return this.#waitForPage(created.targetId)
  }

  /** Opens a window from another page. On a screen, only these windows have no tabs and can be narrow. */
  #openFrom({ session, targetId }: OpenedPage, { x, y, width, height }: Bounds): Promise<OpenedPage> {
    const features = `popup,noopener,left=${x},top=${y},width=${width},height=${height}`
    const expression = `window.open('about:blank', '', '${features}')`
    session.dispatch('Runtime.evaluate', { expression, userGesture: true })
    return this.#waitForPage(targetId)
  }

  /** Resolves to the page with this id, or to the page that the page with this id has opened. */
  #waitForPage(id: string): Promise<OpenedPage> {
    const openedPage = this.#openedPages.get(id)
    this.#openedPages.delete(id)
    return openedPage
      ? Promise.resolve(openedPage)
      : new Promise(resolve => this.#expectedPages.set(id, resolve))
  }

  async #watchPages(): Promise<void> {
    this.session.on('Target.attachedToTarget', ({ sessionId, targetInfo: { targetId, openerId } }) => {
      const opened = { session: this.#connection.session(sessionId), targetId }
      this.#pages.set(targetId, opened)
      const id = openerId ?? (this.#expectedPages.has(FIRST_PAGE) ? FIRST_PAGE : targetId)
      const resolveExpectedPage = this.#expectedPages.get(id)
      this.#expectedPages.delete(id)
      if (resolveExpectedPage) resolveExpectedPage(opened)
      else if (openerId) this.watchers.get(openerId)?.onWindowOpened(opened)
      else this.#openedPages.set(targetId, opened)
    })
    this.session.on('Target.targetDestroyed', ({ targetId }) => {
      this.watchers.get(targetId)?.onClosed()
      this.watchers.delete(targetId)
      this.#pages.delete(targetId)
    })
    const filter = [{ type: 'page' }]
    await this.session.send('Target.setDiscoverTargets', { discover: true, filter })
    const attach = { autoAttach: true, waitForDebuggerOnStart: true, flatten: true, filter }
    await this.session.send('Target.setAutoAttach', attach)
  }
}

/** Each of these starts a process or a download. Without them, Chromium starts in half the time. */
const UNUSED_FEATURES = [
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'SpareRendererForSitePerProcess',
  'OptimizationHints',
  'Translate',
]

function createSwitches({ profile, headless, debugging, switches }: BrowserOptions): string[] {
  const allSwitches: Record<string, string> = {
    'user-data-dir': profile,
    'remote-debugging-pipe': '',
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
    ...(headless
      ? {
          headless: 'new',
          'no-startup-window': '',
          'use-fake-device-for-media-stream': '',
          // This saves starting one process.
          'enable-features': 'NetworkServiceInProcess2',
        }
      : { app: EMPTY_PAGE_DATA_URL, 'test-type': '', 'keep-alive-for-test': '' }),
    ...(debugging && { 'remote-debugging-port': '0' }),
    ...(process.getuid?.() === 0 && { 'no-sandbox': '' }),
    ...switches,
    'disable-features': [...UNUSED_FEATURES, switches['disable-features']].filter(Boolean).join(),
  }
  return Object.entries(allSwitches).map(([name, value]) => (value ? `--${name}=${value}` : `--${name}`))
}
