// Controls one page of the browser, and exchanges messages with its preload script.
import { EventEmitter } from 'node:events'
import { type Bounds, type Browser, EMPTY_PAGE_DATA_URL, type OpenedPage } from './browser'
import { logUnexpectedError, type Session } from './connection'
import { deserialize, serialize } from './copied-values'
import {
  createPageScripts,
  DENIED,
  type MessageFromPage,
  type MessageToPage,
  PRELOAD_WORLD,
  type PreloadProcessValues,
  RECEIVE_FROM_PROGRAM,
  SEND_TO_PROGRAM,
} from './page-scripts'

export type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen'

export interface InterceptedRequest {
  id: string
  url: string
  method: string
}

export interface NewWindow {
  url: string
  name: string
  features: string
}

/** The settings and decisions of the program for its page. */
interface PageRules {
  preload: string | undefined
  processInfo: PreloadProcessValues
  /** The suffix of hosts whose files pages can't load with `fetch`. Empty if there is none. */
  unfetchable: string
  userAgent: string | undefined
  /** The address patterns, with `*` as wildcard, of the requests that are passed to `route`. */
  getWatchedPatterns: () => string[]
  /** Resolves to another address that provides the response, or to `undefined` to leave the request unchanged. */
  route: (request: InterceptedRequest) => Promise<string | undefined>
  allowsNavigation: (url: string) => boolean
  /** Decides whether to unload a page that has prevented it with `beforeunload`. */
  allowsUnload: () => boolean
  /** Accepts or denies a window that the page opens. */
  allowsWindow: (window: NewWindow, opened: OpenedPage) => boolean
}

interface PageEvents {
  address: [url: string, sameDocument: boolean]
  started: []
  parsed: []
  loaded: []
  stopped: []
  crashed: []
  closed: []
  message: [message: MessageFromPage]
}

export class Page extends EventEmitter<PageEvents> {
  readonly #browser: Promise<Browser>
  readonly #opened: Promise<OpenedPage>
  readonly #rules: PageRules
  #targetId = ''
  #preloadContext: number | undefined
  /** Messages for a document whose preload script has not run yet. */
  #earlyMessages: string[] | undefined
  /** Whether the page has left the empty document with which it starts. */
  #hasNavigated = false
  #navigationTarget: string | undefined
  #requestedWindow: NewWindow | undefined
  #size = { width: 0, height: 0 }
  #zoomFactor = 1

  constructor(browser: Promise<Browser>, opened: Promise<OpenedPage>, rules: PageRules) {
    super()
    this.#browser = browser
    this.#rules = rules
    this.#opened = opened.then(async page => {
      await this.#prepare(await browser, page)
      return page
    })
  }

  get targetId(): string {
    return this.#targetId
  }

  async navigate(url: string): Promise<string | undefined> {
    const { session } = await this.#opened
    return (await session.send('Page.navigate', { url })).errorText
  }

  reload(ignoreCache: boolean): void {
    this.#runWhenOpened(({ session }) => session.dispatch('Page.reload', { ignoreCache }))
  }

  async evaluate(expression: string, userGesture: boolean): Promise<unknown> {
    const { session } = await this.#opened
    const options = { expression, userGesture, awaitPromise: true, returnByValue: true }
    const { result, exceptionDetails } = await session.send('Runtime.evaluate', options)
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
    return result.value
  }

  sendMessage(message: MessageToPage): void {
    const text = serialize(message)
    if (this.#earlyMessages) this.#earlyMessages.push(text)
    else this.#sendText(text)
  }

  setBounds(bounds: Bounds, state: WindowState): void {
    this.#runWhenOpened(async ({ session, targetId }, browser) => {
      const { windowId } = await browser.session.send('Browser.getWindowForTarget', { targetId })
      const { x: left, y: top, width, height } = bounds
      browser.session.dispatch('Browser.setWindowBounds', { windowId, bounds: { windowState: state } })
      if (state === 'normal') {
        browser.session.dispatch('Browser.setWindowBounds', {
          windowId,
          bounds: { left, top, width, height },
        })
      }
      this.#size = { width, height }
      if (browser.headless) this.#fitPage(session)
    })
  }

  /** Only works without a screen. On a screen, users zoom with Chromium's own menu. */
  zoom(factor: number): void {
    if (factor === this.#zoomFactor) return
    this.#zoomFactor = factor
    this.#runWhenOpened(({ session }, { headless }) => {
      if (headless) this.#fitPage(session)
    })
  }

  /** Sets the size of the page, because Chromium's windows are at least 500 pixels wide and include a frame. */
  #fitPage(session: Session): void {
    const [width = 0, height = 0] = [this.#size.width, this.#size.height].map(length =>
      Math.round(length / this.#zoomFactor),
    )
    session.dispatch('Emulation.setDeviceMetricsOverride', {
      width,
      height,
      deviceScaleFactor: 0,
      mobile: false,
    })
  }

  focus(focused: boolean): void {
    this.#runWhenOpened(({ session }, { headless }) => {
      if (headless) this.sendMessage({ kind: 'focus', focused })
      else if (focused) session.dispatch('Page.bringToFront')
    })
  }

  openDevTools(): void {
    this.#runWhenOpened(({ targetId }, { session, headless }) => {
      if (!headless) session.dispatch('Target.openDevTools', { targetId })
    })
  }

  /** Updates the patterns of the requests to intercept. */
  watch(): void {
    this.#runWhenOpened(({ session }) => this.#interceptRequests(session))
  }

  close(): void {
    this.#runWhenOpened(({ targetId }, { session }) => session.dispatch('Target.closeTarget', { targetId }))
  }

  #runWhenOpened(callback: (page: OpenedPage, browser: Browser) => void | Promise<void>): void {
    Promise.all([this.#opened, this.#browser])
      .then(([page, browser]) => callback(page, browser))
      .catch(logUnexpectedError)
  }

  // --- events of Chromium ---------------------------------------------------------------------------------

  async #prepare(browser: Browser, { session, targetId }: OpenedPage): Promise<void> {
    this.#targetId = targetId
    const { userAgent } = this.#rules
    const scripts = createPageScripts(this.#rules, browser.headless)
    this.#watchDocument(session)
    this.#watchRequests(session)
    this.#watchBrowser(browser)

    session.dispatch('Page.enable')
    session.dispatch('Runtime.enable')
    session.dispatch('Runtime.addBinding', { name: SEND_TO_PROGRAM, executionContextName: PRELOAD_WORLD })
    session.dispatch('Page.addScriptToEvaluateOnNewDocument', { source: scripts.page })
    session.dispatch('Page.addScriptToEvaluateOnNewDocument', {
      source: scripts.preload,
      worldName: PRELOAD_WORLD,
    })
    if (userAgent) session.dispatch('Emulation.setUserAgentOverride', { userAgent })
    this.#interceptRequests(session)
    await session.send('Runtime.runIfWaitingForDebugger')
  }

  #watchDocument(session: Session): void {
    const isMain = (frameId: string) => frameId === this.#targetId
    session.on('Page.frameStartedLoading', ({ frameId }) => isMain(frameId) && this.emit('started'))
    session.on('Page.domContentEventFired', () => this.#hasNavigated && this.emit('parsed'))
    session.on('Page.loadEventFired', () => this.#hasNavigated && this.emit('loaded'))
    session.on('Page.frameStoppedLoading', ({ frameId }) => {
      if (this.#hasNavigated && isMain(frameId)) this.emit('stopped')
    })
    session.on('Page.javascriptDialogOpening', ({ type }) => {
      if (type === 'beforeunload')
        session.dispatch('Page.handleJavaScriptDialog', { accept: this.#rules.allowsUnload() })
    })
    session.on('Inspector.targetCrashed', () => this.emit('crashed'))
    session.on('Page.frameNavigated', ({ frame }) => {
      this.#hasNavigated ||= frame.url !== EMPTY_PAGE_DATA_URL
      if (!this.#hasNavigated || !isMain(frame.id)) return
      this.#earlyMessages = []
      this.emit('address', frame.url, false)
    })
    session.on(
      'Page.navigatedWithinDocument',
      ({ frameId, url }) => isMain(frameId) && this.emit('address', url, true),
    )
    session.on('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
      if (name !== SEND_TO_PROGRAM) return
      this.#preloadContext = executionContextId
      this.emit('message', deserialize(payload) as MessageFromPage)
      for (const text of this.#earlyMessages ?? []) this.#sendText(text)
      this.#earlyMessages = undefined
    })
  }

  #watchRequests(session: Session): void {
    session.on('Page.frameRequestedNavigation', ({ frameId, url, disposition }) => {
      if (frameId !== this.#targetId || disposition !== 'currentTab') return
      if (/^(https?|file):/.test(url)) this.#navigationTarget = url
      // Chromium ignores links for other programs and sends no request for them, so the program decides about them
      // here.
      else if (!/^(about|blob|data|javascript):/.test(url)) this.#rules.allowsNavigation(url)
    })
    session.on('Page.windowOpen', ({ url, windowName, windowFeatures }) => {
      this.#requestedWindow = {
        url,
        name: windowName === '_blank' ? '' : windowName,
        // Chromium adds features that the page has not set.
        features: windowFeatures.filter(feature => /^(width|height|left|top)=/.test(feature)).join(),
      }
    })
    session.on(
      'Fetch.requestPaused',
      async ({ requestId, request: { url, method }, frameId, resourceType }) => {
        const isNavigation =
          resourceType === 'Document' && frameId === this.#targetId && this.#navigationTarget !== undefined
        if (isNavigation) this.#navigationTarget = undefined
        if (isNavigation && !this.#rules.allowsNavigation(url)) {
          return session.dispatch('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
        }
        const redirectUrl = await this.#rules.route({ id: requestId, url, method })
        session.dispatch('Fetch.continueRequest', { requestId, ...(redirectUrl && { url: redirectUrl }) })
      },
    )
  }

  #watchBrowser(browser: Browser): void {
    browser.watchers.set(this.#targetId, {
      onClosed: () => this.emit('closed'),
      onWindowOpened: async popup => {
        if (this.#requestedWindow && this.#rules.allowsWindow(this.#requestedWindow, popup)) return
        // The opener is paused until the new window runs, so it sees the mark immediately.
        await popup.session.send('Runtime.evaluate', { expression: `${DENIED} = true` })
        popup.session.dispatch('Runtime.runIfWaitingForDebugger')
        browser.session.dispatch('Target.closeTarget', { targetId: popup.targetId })
      },
    })
  }

  #interceptRequests(session: Session): void {
    const patterns = this.#rules.getWatchedPatterns().map(urlPattern => ({ urlPattern }))
    session.dispatch('Fetch.enable', { patterns: [{ resourceType: 'Document' }, ...patterns] })
  }

  #sendText(text: string): void {
    const executionContextId = this.#preloadContext
    if (executionContextId === undefined) return
    const functionDeclaration = `text => ${RECEIVE_FROM_PROGRAM}(text)`
    const call = { executionContextId, functionDeclaration, arguments: [{ value: text }] }
    this.#runWhenOpened(({ session }) => session.dispatch('Runtime.callFunctionOn', call))
  }
}
