// The scripts that run in a page before its own: the preload script in an isolated world, and the other end of its
// bridge in the world of the page. The functions run as source text, so they must not use anything but their arguments.
import { deserialize, serialize } from './copied-values'

/** Messages from a page to the program. */
export type MessageFromPage =
  | { kind: 'loaded' }
  | { kind: 'failed'; error: Error }
  | { kind: 'send'; channel: string; values: unknown[] }
  | { kind: 'invoke'; id: number; channel: string; values: unknown[] }
  | { kind: 'title'; title: string }
  | { kind: 'focus'; focused: boolean }
  | { kind: 'context-menu'; params: Record<string, unknown> }

/** Messages from the program to a page. */
export type MessageToPage =
  | { kind: 'send'; channel: string; values: unknown[] }
  | { kind: 'reply'; id: number; value?: unknown; error?: string }
  | { kind: 'focus'; focused: boolean }

export const PRELOAD_WORLD = 'preload'
/**
 * Global function that the preload script calls with each message as serialized text. It must
 * exist before that script runs, because the script reports `loaded` right away.
 */
export const SEND_TO_PROGRAM = 'sendToProgram'
/**
 * Global function that the preload script defines. It takes a serialized `MessageToPage`.
 */
export const RECEIVE_FROM_PROGRAM = 'receiveFromProgram'
/** The channel that passes `navigator.permissions.query` of a page to the program. */
export const PERMISSION_QUERY_CHANNEL = 'stand-in:query-permission'
/** A global variable that marks a new window which the program denies. `window.open` then returns null. */
export const DENIED = 'deniedByProgram'

/**
 * These values are written into the preload script as JSON, so they must be plain data.
 */
export interface PreloadProcessValues {
  arch: string
  platform: string
  systemVersion: string
  versions: Record<string, string>
}

/**
 * Builds the source text of both scripts. Each is a call of a function with arguments that are
 * source text themselves: JSON literals, or the text of other functions. With `keepsFocus`, the
 * page gets its focus state from the program instead of from Chromium.
 */
export function createPageScripts(
  {
    preload,
    processInfo,
    unfetchable,
  }: { preload: string | undefined; processInfo: PreloadProcessValues; unfetchable: string },
  keepsFocus: boolean,
) {
  // Both scripts get the same random name. It names their events and is the key that marks
  // functions and promises, so that an object of the page isn't mistaken for one.
  const bridge = `bridge-${crypto.randomUUID()}`
  // The TypeScript loader adds calls of `__name` to the source of functions, so the script must define it.
  const call = (run: (...values: never[]) => void, ...values: string[]) =>
    `{ const __name = value => value; if (window === top) (${run})(${values.join(', ')}) }`
  // The page script must run before the preload script, because an exposed value is lost if
  // nothing listens for it yet. The line break after the preload source keeps a line comment at
  // its end from swallowing the closing brace.
  return {
    page: call(
      runInPage,
      JSON.stringify({ bridge, keepsFocus, unfetchable, denied: DENIED, query: PERMISSION_QUERY_CHANNEL }),
      String(connectWorlds),
    ),
    preload: call(
      runInPreload,
      JSON.stringify({
        ...{ bridge, processInfo, keepsFocus, send: SEND_TO_PROGRAM, receive: RECEIVE_FROM_PROGRAM },
        query: PERMISSION_QUERY_CHANNEL,
      }),
      `{ connectWorlds: ${connectWorlds}, toText: ${serialize}, fromText: ${deserialize} }`,
      `(require, module, exports, process) => {${preload ?? ''}\n}`,
    ),
  }
}

type Callable = (...values: unknown[]) => unknown

/**
 * Connects the world of the page with that of the preload script. Values are sent in the detail of an event, which
 * Chromium copies. Functions are not copied: the other world gets a new function that calls the original.
 */
function connectWorlds(
  bridge: string,
  ownWorld: 'page' | 'preload',
  expose: (name: string, value: unknown) => void,
) {
  const otherWorld = ownWorld === 'page' ? 'preload' : 'page'
  // Functions of this world that the other one can call, by id. An entry stays until the other
  // world reports that its copy is gone.
  const sharedFunctions = new Map<number, Callable>()
  // Ids of the functions that came from the other world. The weak keys let unused copies be
  // collected.
  const remoteFunctionIds = new WeakMap<object, number>()
  // Once a copy is collected, the other world can forget the original. Otherwise its map would
  // grow with each callback.
  const unusedFunctions = new FinalizationRegistry((id: number) => send({ kind: 'release', id }))
  // The answer to the latest call. One variable is enough because calls are synchronous: a nested
  // call has taken its result before the outer one gets its own.
  let result: { failed: boolean; value: unknown } | undefined

  // The listeners run before `dispatchEvent` returns, which is what makes synchronous calls
  // between the worlds possible.
  const send = (detail: unknown) => dispatchEvent(new CustomEvent(`${bridge}-${otherWorld}`, { detail }))
  const shareFunction = (callable: Callable) => {
    // The size can repeat after a release, for example 3, 2, 3. The random fraction keeps such ids
    // apart.
    const id = sharedFunctions.size + Math.random()
    sharedFunctions.set(id, callable)
    return id
  }
  // Replaces functions and promises with marked objects that an event can carry. `unpack` reverses
  // this in the other world.
  const pack = (value: unknown): unknown => {
    if (typeof value === 'symbol') throw new Error('An object could not be cloned.')
    if (typeof value === 'function') {
      // A function that came from the other world goes back as its id there, so that world gets
      // its original function instead of a wrapper around a wrapper.
      const originalId = remoteFunctionIds.get(value)
      return originalId === undefined
        ? { [bridge]: 'function', id: shareFunction(value as Callable) }
        : { [bridge]: 'own', id: originalId }
    }
    // A promise travels as a function that takes `resolve` and `reject`. The other world creates a
    // promise of its own and passes its two callbacks, which are shared as functions in turn.
    if (value instanceof Promise) {
      return {
        [bridge]: 'promise',
        id: shareFunction((resolve, reject) => void value.then(resolve as Callable, reject as Callable)),
      }
    }
    if (Array.isArray(value)) return value.map(pack)
    // Only arrays and plain objects are searched for functions. Other values, such as a `Date` or
    // a `Map`, are left to the copying of the event.
    if (Object.prototype.toString.call(value) !== '[object Object]') return value
    return Object.fromEntries(Object.entries(value as object).map(([name, part]) => [name, pack(part)]))
  }
  const unpack = (value: unknown): unknown => {
    if (Array.isArray(value)) return value.map(unpack)
    if (Object.prototype.toString.call(value) !== '[object Object]') return value
    const parts = value as Record<string, unknown>
    // This is NaN for most ordinary objects, but only the marked cases use it.
    const id = Number(parts.id)
    switch (parts[bridge]) {
      case 'own':
        return sharedFunctions.get(id)
      case 'function':
        return createRemoteFunction(id)
      case 'promise':
        return new Promise((resolve, reject) => createRemoteFunction(id)(resolve, reject))
      default:
        return Object.fromEntries(Object.entries(parts).map(([name, part]) => [name, unpack(part)]))
    }
  }
  const createRemoteFunction = (id: number): Callable => {
    const callable = (...values: unknown[]) => {
      send({ kind: 'call', id, values: values.map(pack) })
      // The result has arrived by now if the other world could handle the call. If there is none,
      // for example because the values couldn't be copied, the call fails.
      const { failed, value } = result ?? { failed: true, value: new Error('An object could not be cloned.') }
      // Cleared so that a later call without an answer can't return this result.
      result = undefined
      if (failed) throw unpack(value)
      return unpack(value)
    }
    remoteFunctionIds.set(callable, id)
    unusedFunctions.register(callable, id)
    return callable
  }

  addEventListener(`${bridge}-${ownWorld}`, event => {
    const message = (event as CustomEvent).detail
    switch (message?.kind) {
      case 'call':
        try {
          // Packing is inside the `try` as well, so a result that can't be packed, such as a
          // symbol, is reported as a failure to the caller.
          const value = pack(sharedFunctions.get(message.id)?.(...message.values.map(unpack)))
          send({ kind: 'result', failed: false, value })
        } catch (error) {
          send({ kind: 'result', failed: true, value: error })
        }
        break
      case 'result':
        result = message
        break
      case 'release':
        sharedFunctions.delete(message.id)
        break
      case 'expose':
        // Only the page does something with an exposed value; the preload script passes an empty
        // function here.
        expose(message.name, unpack(message.value))
    }
  })
  return (name: string, value: unknown) => send({ kind: 'expose', name, value: pack(value) })
}

/**
 * Prepares the world of the page: receives the exposed values and replaces the query of
 * permissions, `window.open`, `fetch` and, with `keepsFocus`, the focus state. It must run before
 * the scripts of the page, which could otherwise keep the original functions.
 */
function runInPage(
  {
    bridge,
    keepsFocus,
    unfetchable,
    denied,
    query,
  }: Record<'bridge' | 'unfetchable' | 'denied' | 'query', string> & {
    keepsFocus: boolean
  },
  connect: typeof connectWorlds,
) {
  // Freezes the parts before the whole. Functions are left as they are, because their type isn't
  // `object`.
  const freeze = (value: unknown): void => {
    if (value === null || typeof value !== 'object') return
    for (const part of Object.values(value)) freeze(part)
    Object.freeze(value)
  }
  // Electron programs may return another state from `permissions.query` than they grant. Chromium has one setting for
  // both, so the query is overridden.
  const overridePermissionQuery = (getPermissionState: Callable) => {
    const { permissions } = navigator
    const queryChromium = permissions.query.bind(permissions)
    permissions.query = async descriptor => {
      // Asks both at the same time. Chromium's status object is kept, and only its `state` is
      // covered by the answer of the program, if there is one.
      const [status, state] = await Promise.all([
        queryChromium(descriptor),
        getPermissionState(descriptor.name),
      ])
      return state ? Object.defineProperty(status, 'state', { value: state }) : status
    }
  }
  connect(bridge, 'page', (name, value) => {
    // This name is reserved for the bridge itself, so its function doesn't become a global
    // variable of the page.
    if (name === query) return overridePermissionQuery(value as Callable)
    freeze(value)
    // Without `writable` and `configurable`, the property can't be replaced or deleted by the
    // page.
    Object.defineProperty(window, name, { value, enumerable: true })
  })

  // Opens each page in a window of its own, because a tab would hide the page that has opened it. Chromium briefly opens
  // even a window that the program denies. A global variable marks that window, and `open` then returns null.
  const open = window.open
  window.open = (url, name, features) => {
    // Adds `popup` to the features: `width=300` becomes `width=300,popup`, and no features become
    // `popup`.
    const opened = open.call(window, url, name, [features, 'popup'].filter(Boolean).join())
    try {
      // Looking up a variable in a window of another origin throws. Such a window is returned like
      // one that isn't marked.
      return opened && denied in opened ? null : opened
    } catch {
      return opened
    }
  }
  const openLink = (event: MouseEvent) => {
    const link = event.target instanceof Element ? event.target.closest('a') : null
    const isMiddle = event.button === 1
    const isForNewWindow =
      link?.target === '_blank' || isMiddle || event.shiftKey || event.ctrlKey || event.metaKey
    // The listener is on the window, so handlers on the elements have usually run before. If one
    // of them has prevented the default action, the page handles the click itself.
    if (!link?.href || !isForNewWindow || event.defaultPrevented) return
    event.preventDefault()
    // Calls the replaced `window.open` from above, so the link gets a window of its own, too.
    window.open(link.href, '_blank', 'noopener')
  }
  addEventListener('click', openLink)
  // This event also occurs for the right button, which `openLink` would accept while Ctrl is held.
  addEventListener('auxclick', event => event.button === 1 && openLink(event))

  // Pages can load files of a private scheme, but `fetch` only works if the scheme was registered for it.
  const load = window.fetch
  window.fetch = async (input, options) => {
    // A relative address is resolved first, so it is judged by the host that it would really be
    // loaded from.
    const { host } = new URL(input instanceof Request ? input.url : input, document.baseURI)
    if (unfetchable && host.endsWith(unfetchable)) throw new TypeError('Failed to fetch')
    return load(input, options)
  }

  if (!keepsFocus) return
  let focused = false
  document.hasFocus = () => focused
  addEventListener(`${bridge}-focus`, event => {
    const isFocused = (event as CustomEvent<boolean>).detail
    // Repeated reports of the same state are ignored, so the page sees `focus` and `blur` in turn,
    // starting with `focus`.
    if (isFocused === focused) return
    focused = isFocused
    dispatchEvent(new Event(isFocused ? 'focus' : 'blur'))
  })
}

/**
 * Provides the part of Electron that a preload script uses, runs that script, and then reports the
 * title, the focus and context menus to the program. Messages travel as text in both directions,
 * through `toText` and `fromText`.
 */
function runInPreload(
  names: Record<'bridge' | 'send' | 'receive' | 'query', string> & {
    processInfo: PreloadProcessValues
    keepsFocus: boolean
  },
  tools: { connectWorlds: typeof connectWorlds; toText: typeof serialize; fromText: typeof deserialize },
  preload: (require: unknown, module: unknown, exports: unknown, process: unknown) => void,
) {
  const { toText, fromText } = tools
  const sendMessage = (message: MessageFromPage) => Reflect.get(globalThis, names.send)(toText(message))

  const listeners = new Map<string, { listener: Callable; once: boolean }[]>()
  const add = (channel: string, listener: Callable, once: boolean) => {
    // Each change stores a new array. A loop over the earlier one in `handleMessage` is therefore
    // not disturbed when a listener adds or removes others.
    listeners.set(channel, [...(listeners.get(channel) ?? []), { listener, once }])
    return ipcRenderer
  }
  const remove = (channel: string, listener: Callable) => {
    const entries = listeners.get(channel) ?? []
    // Removes one registration, the latest. A listener that was added twice must be removed twice.
    const last = entries.findLastIndex(entry => entry.listener === listener)
    listeners.set(channel, last < 0 ? entries : entries.toSpliced(last, 1))
    return ipcRenderer
  }
  // Calls of `invoke` that wait for a reply. The ids count up from 1, so replies can arrive in any
  // order.
  const requests = new Map<number, { resolve: (value: unknown) => void; reject: (error: Error) => void }>()
  let lastRequest = 0

  const ipcRenderer: Record<string, Callable> = {
    on: (channel, listener) => add(String(channel), listener as Callable, false),
    once: (channel, listener) => add(String(channel), listener as Callable, true),
    off: (channel, listener) => remove(String(channel), listener as Callable),
    removeAllListeners: channel => {
      if (channel === undefined) listeners.clear()
      else listeners.delete(String(channel))
      return ipcRenderer
    },
    send: (channel, ...values) => sendMessage({ kind: 'send', channel: String(channel), values }),
    invoke: (channel, ...values) =>
      new Promise((resolve, reject) => {
        lastRequest += 1
        requests.set(lastRequest, { resolve, reject })
        sendMessage({ kind: 'invoke', id: lastRequest, channel: String(channel), values })
      }),
  }
  ipcRenderer.addListener = ipcRenderer.on as Callable
  ipcRenderer.removeListener = ipcRenderer.off as Callable

  const handleMessage = (text: string) => {
    const message = fromText(text) as MessageToPage
    switch (message.kind) {
      case 'send':
        for (const { listener, once } of listeners.get(message.channel) ?? []) {
          // Removed before the call, so that it doesn't stay registered if the listener throws.
          if (once) remove(message.channel, listener)
          listener({ sender: ipcRenderer, ports: [] }, ...message.values)
        }
        break
      case 'reply': {
        const request = requests.get(message.id)
        // Each request is settled once. A reply with an unknown id has no effect.
        requests.delete(message.id)
        // Success is told by the missing error, not by the value, because a handler may return
        // `undefined`.
        if (message.error === undefined) request?.resolve(message.value)
        else request?.reject(new Error(message.error))
        break
      }
      case 'focus':
        // The event reaches the world of the page, where `runInPage` listens for it if
        // `keepsFocus` is set.
        dispatchEvent(new CustomEvent(`${names.bridge}-focus`, { detail: message.focused }))
    }
  }
  // Set before the preload script runs, so the program can answer as soon as that script sends
  // something.
  Reflect.set(globalThis, names.receive, handleMessage)

  const exposed = new Set<string>()
  const expose = tools.connectWorlds(names.bridge, 'preload', () => undefined)
  // The promise of `invoke` crosses the bridge, so the page can await the answer of the program.
  expose(names.query, (name: unknown) => ipcRenderer.invoke?.(names.query, name))
  const electron = {
    ipcRenderer,
    contextBridge: {
      exposeInMainWorld: (name: string, value: unknown) => {
        // Checked here because an error in the listener of the page wouldn't reach the caller:
        // `dispatchEvent` doesn't pass on what a listener throws.
        if (exposed.has(name)) {
          throw new Error('Cannot bind an API on top of an existing property on the window object')
        }
        exposed.add(name)
        expose(name, value)
      },
    },
  }
  const require = (name: string) => {
    if (name !== 'electron') throw new Error(`module not found: ${name}`)
    return electron
  }
  const { processInfo } = names
  const process = {
    ...processInfo,
    type: 'renderer',
    sandboxed: true,
    getSystemVersion: () => processInfo.systemVersion,
  }
  const module = { exports: {} }
  try {
    preload(require, module, module.exports, process)
  } catch (error) {
    // An error of the preload script doesn't stop this function. The program gets `failed` and
    // then `loaded`, and the reports below still work.
    sendMessage({ kind: 'failed', error: error instanceof Error ? error : new Error(String(error)) })
  }
  sendMessage({ kind: 'loaded' })

  addEventListener('DOMContentLoaded', () => {
    let title = ''
    const reportTitle = () => {
      if (document.title === title) return
      title = document.title
      sendMessage({ kind: 'title', title })
    }
    reportTitle()
    // Watches the whole head, because a page can change the text of its title or replace the
    // element. `reportTitle` ignores changes that leave the title the same.
    new MutationObserver(reportTitle).observe(document.head, {
      childList: true,
      characterData: true,
      subtree: true,
    })
  })
  // With `keepsFocus`, the focus events of the page come from the program, and reporting them
  // would only send them back.
  if (!names.keepsFocus) {
    const reportFocus = () => sendMessage({ kind: 'focus', focused: document.hasFocus() })
    addEventListener('focus', reportFocus)
    addEventListener('blur', reportFocus)
    // Reports the initial state, for which no event may follow.
    reportFocus()
  }
  addEventListener('contextmenu', event => {
    // A page that prevents the default action shows a menu of its own, so the program isn't told.
    if (event.defaultPrevented || !(event.target instanceof Element)) return
    const link = event.target.closest('a')
    const image = event.target.closest('img')
    // An image inside a link fills both groups: `linkURL` and `srcURL` are set, and `mediaType` is
    // `image`.
    const params = {
      x: event.clientX,
      y: event.clientY,
      linkURL: link?.href ?? '',
      linkText: link?.textContent ?? '',
      srcURL: image?.src ?? '',
      hasImageContents: image !== null,
      mediaType: image ? 'image' : 'none',
      pageURL: location.href,
      selectionText: String(getSelection() ?? ''),
      isEditable: event.target.matches('input, textarea, [contenteditable]'),
      misspelledWord: '',
      dictionarySuggestions: [],
      editFlags: {
        canUndo: true,
        canRedo: true,
        canCut: true,
        canCopy: true,
        canPaste: true,
        canSelectAll: true,
      },
    }
    sendMessage({ kind: 'context-menu', params })
  })
}
