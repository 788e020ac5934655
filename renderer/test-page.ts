// One browser page serves many test files: making it takes longer than most of them run. Here stands what code
// leaves on it, so that a test can be blamed for that and the next file starts on a clean one.

interface Trace {
  /** For whoever reads the failure. */
  name: string
  /** Left by the program itself, not by a test or a library: they may keep some for the life of the page. */
  isOwn: boolean
  remove: () => void
}

interface TestPage {
  /** What still runs or listens. */
  traces: ReadonlyMap<string, Trace>
  wipe: () => Promise<void>
}

declare global {
  var testPage: TestPage | undefined
}

/** Modules start anew with each test file, the page and what watches it don't. */
export function watchPage(): TestPage {
  globalThis.testPage ??= createTestPage()
  return globalThis.testPage
}

function createTestPage(): TestPage {
  const { requestAnimationFrame } = globalThis
  const traces = new Map<string, Trace>()
  watchListeners('window', window, traces)
  watchListeners('document', document, traces)
  watchIntervals(traces)
  const stopWaiting = watchTimeouts()
  const globals = Object.entries(Object.getOwnPropertyDescriptors(globalThis)).map(([name, descriptor]) => ({
    name,
    descriptor,
    value: Reflect.get(globalThis, name),
  }))

  return {
    traces,
    async wipe() {
      // A menu that has just closed counts as open for two more frames, and would do so for good without them.
      for (const _ of [1, 2]) await new Promise(requestAnimationFrame)
      stopWaiting()
      for (const { remove } of traces.values()) remove()
      traces.clear()
      for (const { name, descriptor, value } of globals) {
        if (descriptor.configurable) Object.defineProperty(globalThis, name, descriptor)
        // The properties of the window keep what was assigned to them behind their accessors.
        if (Reflect.get(globalThis, name) !== value) Reflect.set(globalThis, name, value)
      }
      for (const element of [document.documentElement, document.head, document.body]) {
        for (const name of element.getAttributeNames()) element.removeAttribute(name)
      }
      forgetKeyboardFocus()
      document.head.replaceChildren()
      document.body.replaceChildren()
      document.title = ''
      history.replaceState(null, '', '/')
      localStorage.clear()
      sessionStorage.clear()
    },
  }
}

/**
 * What the keyboard has reached last counts in jsdom for good: the first Tab of the next file would show no focus.
 * It forgets the element once that is clicked and no longer shows its focus, as a text field always does.
 */
function forgetKeyboardFocus(): void {
  const field = document.createElement('input')
  document.body.append(field)
  field.focus()
  field.matches(':focus-visible')
  field.type = 'button'
  field.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  field.matches(':focus-visible')
  field.blur()
}

function watchListeners(name: string, target: Window | Document, traces: Map<string, Trace>): void {
  const { addEventListener, removeEventListener } = target
  const ids = new WeakMap<object, number>()
  let nextId = 0
  const keyOf = (type: string, listener: object, options: unknown) => {
    if (!ids.has(listener)) ids.set(listener, nextId++)
    const capture = typeof options === 'object' ? (options as AddEventListenerOptions)?.capture : options
    return `${name} ${type} ${ids.get(listener)} ${Boolean(capture)}`
  }
  target.addEventListener = (type: string, listener: EventListener, options?: AddEventListenerOptions) => {
    const caller = findCaller()
    if (listener && !options?.once && !options?.signal && caller !== 'library') {
      traces.set(keyOf(type, listener, options), {
        name: `a listener of ${type} on the ${name}`,
        isOwn: caller === 'program',
        remove: () => removeEventListener.call(target, type, listener, options),
      })
    }
    addEventListener.call(target, type, listener, options)
  }
  target.removeEventListener = (type: string, listener: EventListener, options?: EventListenerOptions) => {
    if (listener) traces.delete(keyOf(type, listener, options))
    removeEventListener.call(target, type, listener, options)
  }
}

function watchIntervals(traces: Map<string, Trace>): void {
  const { setInterval, clearInterval } = globalThis
  globalThis.setInterval = ((handler: () => void, delay?: number) => {
    const id = setInterval(handler, delay)
    traces.set(`interval ${id}`, {
      name: `an interval of ${delay} ms`,
      isOwn: findCaller() === 'program',
      remove: () => clearInterval(id),
    })
    return id
  }) as typeof globalThis.setInterval
  globalThis.clearInterval = ((id: Parameters<typeof clearInterval>[0]) => {
    traces.delete(`interval ${id}`)
    clearInterval(id)
  }) as typeof globalThis.clearInterval
}

/** Whatever still waits, a library's loop of frames say, would run on in the next file. */
function watchTimeouts(): () => void {
  const { setTimeout, clearTimeout, requestAnimationFrame, cancelAnimationFrame } = globalThis
  const timeouts = new Set<ReturnType<typeof setTimeout>>()
  const frames = new Set<number>()
  globalThis.setTimeout = Object.assign((...call: Parameters<typeof setTimeout>) => {
    const id = setTimeout(...call)
    timeouts.add(id)
    return id
  }, setTimeout)
  globalThis.requestAnimationFrame = callback => {
    const id = requestAnimationFrame(callback)
    frames.add(id)
    return id
  }
  return () => {
    for (const id of timeouts) clearTimeout(id)
    for (const id of frames) cancelAnimationFrame(id)
    timeouts.clear()
    frames.clear()
  }
}

/** Who called the function that asks. */
function findCaller(): 'program' | 'test' | 'library' {
  const caller = new Error().stack
    ?.split('\n')
    .slice(3)
    .find(line => !line.includes('/test-page.'))
  if (!caller?.includes('/renderer/')) return 'library'
  return /\.test\./.test(caller) ? 'test' : 'program'
}
