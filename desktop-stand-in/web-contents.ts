// Replaces Electron's `webContents`.
import { EventEmitter, once } from 'node:events'
import { readFileSync } from 'node:fs'
import { arch, release } from 'node:os'
import { Script } from 'node:vm'
import type {
  BrowserWindowConstructorOptions,
  WebContents as ElectronContents,
  HandlerDetails,
  WindowOpenHandlerResponse,
} from 'electron'
import { app } from './app'
import { getBrowserAndLoopbackPort } from './browser'
import type { Bounds, OpenedPage } from './chromium/browser'
import { type InterceptedRequest, type NewWindow, Page } from './chromium/page'
import { type MessageFromPage, PERMISSION_QUERY_CHANNEL } from './chromium/page-scripts'
import { makeMethodsThrow } from './destroyed-object'
import { ipcMain } from './ipc-main'
import { sendToLauncher } from './launcher-messages'
import { emitAndCheckIfAllowed } from './preventable-events'
import { getHostSuffixWithoutFetchSupport, toBrowserUrl, toPrivateSchemeUrl } from './private-scheme'
import { electronVersion } from './program'
import { session } from './session'

/**
 * The members that are checked against Electron's own types. A name added here must be implemented
 * with a compatible signature.
 */
type SupportedFunction =
  | 'id'
  | 'send'
  | 'getURL'
  | 'getTitle'
  | 'loadURL'
  | 'reload'
  | 'reloadIgnoringCache'
  | 'isLoading'
  | 'isLoadingMainFrame'
  | 'isDestroyed'
  | 'executeJavaScript'
  | 'openDevTools'
  | 'closeDevTools'
  | 'toggleDevTools'
  | 'isDevToolsOpened'
  | 'inspectElement'
  | 'setWindowOpenHandler'
  | 'downloadURL'
  | 'replaceMisspelling'
  | 'getUserAgent'
  | 'setZoomLevel'
  | 'getZoomLevel'
  | 'setZoomFactor'

/**
 * Kept for the lifetime of the contents, because a reopened page needs them again and child
 * windows start from them.
 */
interface PageOptions {
  preload: string | undefined
  zoomMode: string | undefined
  bounds: Bounds
  minimized: boolean
  /** The existing page, if another page has opened it. */
  opened?: OpenedPage
}

/**
 * Permissions by their names on the web (`name`) and in Electron (`electronName`). Where `isChecked` is set, a granted
 * check is enough. The others always need a request.
 */
const PERMISSIONS = [
  { name: 'microphone', electronName: 'media', isChecked: false, media: 'audio' },
  { name: 'camera', electronName: 'media', isChecked: false, media: 'video' },
  { name: 'geolocation', electronName: 'geolocation', isChecked: false },
  { name: 'notifications', electronName: 'notifications', isChecked: true },
  { name: 'clipboard-write', electronName: 'clipboard-sanitized-write', isChecked: true },
  { name: 'clipboard-read', electronName: 'clipboard-read', isChecked: true },
  { name: 'speaker-selection', electronName: 'speaker-selection', isChecked: true },
] as const

const LOAD_ERRORS: Record<string, number> = {
  ERR_ABORTED: -3,
  ERR_CONNECTION_REFUSED: -102,
  ERR_NAME_NOT_RESOLVED: -105,
  ERR_INTERNET_DISCONNECTED: -106,
  ERR_EMPTY_RESPONSE: -324,
}

/**
 * Raised before use, so the first id is 1, and no id is given out twice.
 */
let lastId = 0

/**
 * The contents that aren't destroyed, so that a new zoom level can reach each page that shares it.
 */
const allContents = new Set<WebContents>()
/** Zoom levels by origin. All pages of an origin share one, unless their zoom mode is `isolated`. */
const zoomLevels = new Map<string, number>()

export class WebContents extends EventEmitter implements Pick<ElectronContents, SupportedFunction> {
  readonly id = ++lastId
  /**
   * The getter throws before the app is ready, so no contents can be created earlier.
   */
  readonly session = session.defaultSession
  /** Creates a window for a page that this page has opened. */
  openChildWindow: (child: WebContents, options: BrowserWindowConstructorOptions) => void = () => undefined
  readonly #options: PageOptions
  #page: Page
  #url = ''
  #title = ''
  #loading = false
  /**
   * Set while Chromium shows its own page for a failed load. That page must not look to the
   * program like a successful one.
   */
  #isErrorPage = false
  /**
   * The promise of the latest `loadURL`, at most one at a time. It is settled when the page has
   * loaded, when navigation fails, when another load replaces it or when the contents are
   * destroyed.
   */
  #pendingLoad: { url: string; resolve: () => void; reject: (error: Error) => void } | undefined
  #devToolsOpen = false
  #destroyed = false
  /** Only used if the zoom mode is `isolated`. */
  #ownZoomLevel = 0
  #onWindowOpen: (details: HandlerDetails) => WindowOpenHandlerResponse = () => ({ action: 'allow' })

  /**
   * The program hears of the contents last, when the page exists and the session is connected, so
   * a listener can use them at once.
   */
  constructor(options: PageOptions) {
    super()
    this.#options = options
    this.#page = this.#createPage(options.opened)
    this.session.on('rules-changed', this.#watchRequests)
    allContents.add(this)
    app.emit('web-contents-created', {}, this)
  }

  /** The page in Chromium, for the window that contains it. */
  get page(): Page {
    return this.#page
  }

  get mainFrame(): { url: string; origin: string } {
    const [origin = ''] = /^[^:]*:\/\/[^/]*/.exec(this.#url) ?? []
    return { url: this.#url, origin }
  }

  send(channel: string, ...values: unknown[]): void {
    this.#page.sendMessage({ kind: 'send', channel, values })
  }

  // --- loading --------------------------------------------------------------------------------------------

  getURL(): string {
    return this.#url
  }
  getTitle(): string {
    return this.#title
  }
  isLoading(): boolean {
    return this.#loading
  }
  isLoadingMainFrame(): boolean {
    return this.#loading
  }

  async loadURL(url: string): Promise<void> {
    // An earlier load that is still pending ends with `ERR_ABORTED`, so its caller doesn't wait
    // forever.
    this.#pendingLoad?.reject(createLoadError('ERR_ABORTED', this.#pendingLoad.url))
    this.#url = url
    this.#loading = true
    // The executor runs at once, so `#pendingLoad` already holds this load when it is read below.
    const finished = new Promise<void>((resolve, reject) => {
      this.#pendingLoad = { url, resolve, reject }
    })
    const load = this.#pendingLoad
    this.#page.navigate(toBrowserUrl(url)).then(errorText => {
      // Without an error text, the `loaded` event settles the promise later. A load that is no
      // longer the pending one has been settled already, and its late result is ignored.
      if (!errorText || load !== this.#pendingLoad) return
      const error = createLoadError(errorText.replace('net::', ''), url)
      // Cleared before the event, because a listener may call `loadURL` again, which would
      // otherwise reject this load as aborted instead of with its real error.
      this.#pendingLoad = undefined
      this.emit('did-fail-load', {}, error.errno, error.code, url, true)
      load?.reject(error)
    }, load?.reject)
    return finished
  }

  reload(): void {
    this.#page.reload(false)
  }
  reloadIgnoringCache(): void {
    this.#page.reload(true)
  }

  async executeJavaScript(code: string, userGesture = false): Promise<unknown> {
    // Before the first address, or during a load, the code would run in a document that is about
    // to be replaced.
    if (this.#loading || !this.#url) await once(this, 'did-stop-loading')
    return this.#page.evaluate(code, userGesture)
  }

  downloadURL(url: string): void {
    // A click on a link with the `download` attribute makes Chromium save the target instead of
    // opening it. `JSON.stringify` also escapes quotes in the address, which would otherwise end
    // the string in the script.
    const link = `Object.assign(document.createElement('a'), ${JSON.stringify({ href: toBrowserUrl(url), download: '' })})`
    this.#page.evaluate(`${link}.click()`, true).catch(console.error)
  }
  /**
   * Works on the selection of the page: the editing command replaces the selected text, or inserts
   * at the caret if nothing is selected.
   */
  replaceMisspelling(text: string): void {
    this.#page
      .evaluate(`document.execCommand('insertText', false, ${JSON.stringify(text)})`, true)
      .catch(console.error)
  }

  // --- settings -------------------------------------------------------------------------------------------

  getUserAgent(): string {
    return this.session.getUserAgent()
  }
  setWindowOpenHandler(handler: (details: HandlerDetails) => WindowOpenHandlerResponse): void {
    this.#onWindowOpen = handler
  }

  // --- zoom -----------------------------------------------------------------------------------------------

  getZoomLevel(): number {
    // Without a stored level the result is 0, which is the normal size.
    return this.#isIsolated ? this.#ownZoomLevel : (zoomLevels.get(this.mainFrame.origin) ?? 0)
  }
  setZoomLevel(level: number): void {
    if (this.#isIsolated) this.#ownZoomLevel = level
    else zoomLevels.set(this.mainFrame.origin, level)
    // Other pages of the same origin must follow. Pages with another origin or an isolated level
    // just apply their unchanged level again.
    for (const contents of allContents) contents.#applyZoom()
  }
  setZoomFactor(factor: number): void {
    // A level is an exponent of 1.2, and `#applyZoom` turns it back into a factor: 1.44 gives
    // level 2, and 1 gives level 0. The factor must be positive, as the logarithm is not finite
    // otherwise.
    this.setZoomLevel(Math.log(factor) / Math.log(1.2))
  }
  get #isIsolated(): boolean {
    return this.#options.zoomMode === 'isolated'
  }
  #applyZoom(): void {
    this.#page.zoom(1.2 ** this.getZoomLevel())
  }

  // --- developer tools ------------------------------------------------------------------------------------

  openDevTools(): void {
    // Open tools aren't opened again, so `devtools-opened` is emitted once for each opening.
    if (this.#devToolsOpen) return
    this.#devToolsOpen = true
    this.#page.openDevTools()
    this.emit('devtools-opened')
  }
  closeDevTools(): void {
    this.#devToolsOpen = false
    this.emit('devtools-closed')
  }
  toggleDevTools(): void {
    if (this.#devToolsOpen) this.closeDevTools()
    else this.openDevTools()
  }
  isDevToolsOpened(): boolean {
    return this.#devToolsOpen
  }
  inspectElement(): void {
    this.openDevTools()
  }

  // --- closing --------------------------------------------------------------------------------------------

  isDestroyed(): boolean {
    return this.#destroyed
  }

  /** Replaces a page that the user has closed although the program prevents it. */
  reopenPage(): void {
    // Only the page is new. The contents keep their id, listeners and address, which is then
    // loaded again. The page that another one opened isn't passed on, since it is the one that was
    // closed.
    this.#page = this.#createPage(undefined)
    this.loadURL(this.#url).catch(console.error)
  }

  /**
   * The order matters. The listeners of the page go before it is closed, so that this doesn't emit
   * `page-closed`. The methods start to throw only after `destroyed`, so that its listeners can
   * still use the contents.
   */
  destroy(): void {
    this.#destroyed = true
    allContents.delete(this)
    this.session.off('rules-changed', this.#watchRequests)
    this.#pendingLoad?.reject(createLoadError('ERR_FAILED', this.#pendingLoad.url))
    this.#page.removeAllListeners()
    this.#page.close()
    this.emit('destroyed')
    makeMethodsThrow(this)
  }

  // --- the page -------------------------------------------------------------------------------------------

  readonly #watchRequests = () => this.#page.watch()

  /**
   * Connects a new page with the program in both directions: the rules let the page ask for
   * decisions, and the events below update the state here and are passed on under Electron's
   * names.
   */
  #createPage(opened: OpenedPage | undefined): Page {
    const { bounds, minimized, preload } = this.#options
    // Not awaited, because the constructor needs a page at once. The browser may still be
    // starting, and `Page` receives promises instead.
    const running = getBrowserAndLoopbackPort()
    const browser = running.then(({ browser }) => browser)
    const rules = {
      preload: preload === undefined ? undefined : this.#readPreload(preload),
      processInfo: {
        arch: arch(),
        platform: process.platform,
        systemVersion: release(),
        versions: { electron: electronVersion },
      },
      userAgent: this.getUserAgent(),
      unfetchable: getHostSuffixWithoutFetchSupport(),
      // A function instead of a list, so that the patterns can be read again after the program has
      // changed its rules.
      getWatchedPatterns: () => this.session.webRequest.patterns,
      route: async (request: InterceptedRequest) => {
        // Requests that no rule concerns end here, without waiting for the loopback port.
        if (!this.session.webRequest.appliesTo(request.url)) return undefined
        const { loopbackPort } = await running
        return this.session.webRequest.reroute({ ...request, webContentsId: this.id }, loopbackPort)
      },
      // Chromium knows only the replaced addresses, so they are translated back before the program
      // sees them.
      allowsNavigation: (url: string) => this.#allowsNavigation(toPrivateSchemeUrl(url)),
      // If the program prevents this event, the page is unloaded although it has asked to stay.
      allowsUnload: () => !emitAndCheckIfAllowed(this, 'will-prevent-unload'),
      allowsWindow: (window: NewWindow, page: OpenedPage) => this.#allowsWindow(window, page),
    }
    const page = new Page(
      browser,
      opened ? Promise.resolve(opened) : browser.then(browser => browser.open(bounds, minimized)),
      rules,
    )

    page.on('started', () => {
      this.#loading = true
      this.emit('did-start-loading')
    })
    page.on('address', (url, sameDocument) => this.#handleNavigation(url, sameDocument))
    page.on('parsed', () => this.#isErrorPage || this.emit('dom-ready', {}))
    page.on('loaded', () => {
      // The error page finishes loading, too. Without this check, `did-finish-load` would follow a
      // failed load, and `loadURL` could resolve.
      if (this.#isErrorPage) return
      this.emit('did-finish-load')
      this.#pendingLoad?.resolve()
      this.#pendingLoad = undefined
    })
    // Not limited to successful loads: an error page must end the loading state as well, since
    // `executeJavaScript` waits for this event.
    page.on('stopped', () => {
      this.#loading = false
      this.emit('did-stop-loading')
    })
    page.on('crashed', () => this.emit('render-process-gone', {}, { reason: 'crashed', exitCode: 1 }))
    page.on('closed', () => this.emit('page-closed'))
    page.on('message', message => this.#handleMessage(message))
    return page
  }

  #readPreload(path: string): string {
    try {
      const source = readFileSync(path, 'utf8')
      // Compiles the script without running it, so that a syntax error is reported with its path.
      // The line break keeps a comment at the end of the source from swallowing the closing
      // bracket. After an error the page loads with an empty preload script.
      new Script(`(() => {${source}\n})`, { filename: path })
      return source
    } catch (error) {
      this.#reportPreload(error)
      return ''
    }
  }

  #reportPreload(error: unknown): void {
    console.error(`Unable to load preload script: ${this.#options.preload}\n`, error)
    this.emit('preload-error', {}, this.#options.preload, error)
  }

  #handleNavigation(address: string, sameDocument: boolean): void {
    this.#isErrorPage = address.startsWith('chrome-error:')
    // Returns before the address is stored, so `getURL` still gives the address that failed
    // instead of that of the error page.
    if (this.#isErrorPage) return
    this.#url = toPrivateSchemeUrl(address)
    // A move within the document, for example to another fragment, keeps the zoom level and the
    // permissions.
    if (sameDocument) {
      this.emit('did-navigate-in-page', {}, this.#url, true)
      return
    }
    // Even an isolated page starts with the zoom level of its origin.
    this.#ownZoomLevel = zoomLevels.get(this.mainFrame.origin) ?? 0
    // Must follow the change of `#url`, because the level is looked up by its origin.
    this.#applyZoom()
    this.emit('did-navigate', {}, this.#url, 200, 'OK')
    // Permissions are set in Chromium, so the origin comes from its own address, not from the
    // translated one. Documents with an opaque origin, such as `about:blank`, report the text
    // `null` and are skipped.
    const { origin } = new URL(address)
    if (origin !== 'null') this.#setPermissions(origin)
  }

  #isGranted({ electronName, ...permission }: (typeof PERMISSIONS)[number]): boolean {
    const media = 'media' in permission && { mediaType: permission.media }
    const details = { ...media, requestingUrl: this.#url, isMainFrame: true }
    return this.session.checkPermission(this, electronName, `${this.mainFrame.origin}/`, details)
  }

  /**
   * Returns the result of `navigator.permissions.query`, which is never `prompt` in Electron. Returns `undefined` for
   * an unknown name.
   */
  #queryPermission(name: unknown): PermissionState | undefined {
    const permission = PERMISSIONS.find(known => known.name === name)
    return permission && (this.#isGranted(permission) ? 'granted' : 'denied')
  }

  /** Sets all permissions in advance, because Chromium doesn't report the requests of a page. */
  async #setPermissions(origin: string): Promise<void> {
    const { browser } = await getBrowserAndLoopbackPort()
    // Microphone and camera are separate entries with the same Electron name, so the program is
    // asked about `media` twice, each time with a single media type.
    for (const permission of PERMISSIONS) {
      const { name, electronName, isChecked } = permission
      const media = 'media' in permission && { mediaTypes: [permission.media] }
      const request = { ...media, requestingUrl: this.#url, isMainFrame: true }
      // For `notifications`, a granted check settles the matter and no request is made. A refused
      // check still leads to a request. For `geolocation` the check is skipped and the request
      // alone decides.
      const isGranted = isChecked && this.#isGranted(permission)
      const decision = isGranted || this.session.requestPermission(this, electronName, request)
      // The decision is either `true` or a promise. It isn't awaited in the loop, so a request
      // that the program answers late, or not at all, doesn't hold up the other permissions.
      Promise.resolve(decision).then(granted => {
        const setting = granted ? 'granted' : 'denied'
        browser.session.dispatch('Browser.setPermission', { permission: { name }, setting, origin })
      })
    }
  }

  #allowsNavigation(url: string): boolean {
    const facts = { url, isSameDocument: false, isMainFrame: true, frame: this.mainFrame }
    if (!emitAndCheckIfAllowed(this, 'will-navigate', facts, url, false, true)) return false
    // An address that `toBrowserUrl` leaves unchanged doesn't belong to the private scheme. One
    // that starts with `mailto:` therefore goes to the system, while the program's own pages and
    // web addresses stay in the browser.
    const isForOtherProgram = !/^(https?|file):/.test(url) && toBrowserUrl(url) === url
    if (isForOtherProgram) this.#openWithSystem(url)
    return true
  }

  async #openWithSystem(url: string): Promise<void> {
    const details = { externalURL: url, requestingUrl: this.#url, isMainFrame: true }
    // The program decides through its permission handler, and the launcher is told only after
    // consent.
    const granted = await this.session.requestPermission(this, 'openExternal', details)
    if (granted) sendToLauncher({ kind: 'open', url })
  }

  #allowsWindow({ url, name, features }: NewWindow, opened: OpenedPage): boolean {
    // The handler must answer synchronously. Window features, such as a size, make the request a
    // `new-window`, and without them it counts as a `foreground-tab`.
    const answer = this.#onWindowOpen({
      url: toPrivateSchemeUrl(url),
      frameName: name,
      features,
      disposition: features ? 'new-window' : 'foreground-tab',
      referrer: { url: this.#url, policy: 'strict-origin-when-cross-origin' },
    })
    if (answer.action === 'deny') return false
    const options = answer.overrideBrowserWindowOptions ?? {}
    const { preload, zoomMode } = options.webPreferences ?? {}
    // The child takes over the bounds of its opener, but `preload` and `zoomMode` come from the
    // answer alone and are undefined if it doesn't set them. Chromium has already created the
    // page, so it is adopted through `opened` instead of opening a second one.
    const child = new WebContents({ ...this.#options, preload, zoomMode, minimized: false, opened })
    this.openChildWindow(child, options)
    return true
  }

  #handleMessage(message: MessageFromPage): void {
    const event = { sender: this, senderFrame: this.mainFrame, type: 'frame', frameId: 1, processId: this.id }
    switch (message.kind) {
      case 'send': {
        // Answers go to the page that sent the message, through the same path as `send`.
        const reply = (channel: string, ...values: unknown[]) => this.send(channel, ...values)
        ipcMain.emit(message.channel, { ...event, reply }, ...message.values)
        break
      }
      case 'invoke':
        // Permission queries use the same mechanism as `invoke` but are answered here, so the
        // program's handlers don't see them.
        this.#sendReply(
          message.id,
          message.channel,
          message.channel === PERMISSION_QUERY_CHANNEL
            ? Promise.resolve(this.#queryPermission(message.values[0]))
            : ipcMain.handleInvoke(message.channel, event, message.values),
        )
        break
      case 'title':
        this.#title = message.title
        this.emit('page-title-updated', {}, message.title, true)
        break
      case 'context-menu':
        this.emit('context-menu', {}, message.params)
        break
      case 'focus':
        this.emit('focus-changed', message.focused)
        break
      case 'failed':
        // Errors that the page reports end in the same `preload-error` event as those found while
        // reading the script.
        this.#reportPreload(message.error)
    }
  }

  async #sendReply(id: number, channel: string, answer: Promise<unknown>): Promise<void> {
    try {
      // Awaited inside the `try`, so that a rejected handler also leads to a reply with the same
      // id. The error travels as text that names the channel.
      this.#page.sendMessage({ kind: 'reply', id, value: await answer })
    } catch (error) {
      this.#page.sendMessage({
        kind: 'reply',
        id,
        error: `Error invoking remote method '${channel}': ${error}`,
      })
    }
  }
}

/**
 * Builds the error that rejects `loadURL` and supplies the values of `did-fail-load`.
 * `ERR_NAME_NOT_RESOLVED` gets the number -105, which also appears in the message, and a code that
 * isn't in the table gets -2.
 */
function createLoadError(code: string, url: string) {
  const errno = LOAD_ERRORS[code] ?? -2
  return Object.assign(new Error(`${code} (${errno}) loading '${url}'`), { code, errno, url })
}
