// What every renderer test starts from, and what it must leave behind: nothing.
import { cleanup } from '@testing-library/react'
import { afterEach, beforeEach, expect } from 'vitest'
import settings from './core/platform/deployment.json'

const element = document.createElement('script')
element.type = 'application/json'
element.id = 'deployment'
element.textContent = JSON.stringify(settings)
document.head.append(element)

// Every text is there, as on a signed-in page. (Late: it reads the settings above.)
await import('./core/texts/all-texts')

// jsdom lays nothing out, so nothing ever changes its size.
globalThis.ResizeObserver = class {
  observe() {}
  unobserve() {}
  disconnect() {}
}

// A component that goes must take its listeners and intervals along. Only those that the project's own
// code added during the test count: libraries keep some for the life of the page.
const left = new Map<string, string>()
const isOwnCode = (stack: string) =>
  stack
    .split('\n')
    .slice(2)
    .find(line => !line.includes('test-setup'))
    ?.match(/\/renderer\/(?!.*\.test\.)/) != null

for (const [name, target] of [
  ['window', window],
  ['document', document],
] as const) {
  const { addEventListener, removeEventListener } = target
  const ids = new WeakMap<object, number>()
  let nextId = 0
  const keyOf = (type: string, listener: object, options: unknown) => {
    if (!ids.has(listener)) ids.set(listener, nextId++)
    const capture = typeof options === 'object' ? (options as AddEventListenerOptions)?.capture : options
    return `${name} ${type} ${ids.get(listener)} ${Boolean(capture)}`
  }
  target.addEventListener = (type: string, listener: EventListener, options?: AddEventListenerOptions) => {
    const stack = new Error().stack ?? ''
    if (listener && !options?.once && !options?.signal && isOwnCode(stack)) {
      left.set(keyOf(type, listener, options), `a listener of ${type} on the ${name}`)
    }
    addEventListener.call(target, type, listener, options)
  }
  target.removeEventListener = (type: string, listener: EventListener, options?: EventListenerOptions) => {
    if (listener) left.delete(keyOf(type, listener, options))
    removeEventListener.call(target, type, listener, options)
  }
}

const { setInterval, clearInterval } = globalThis
globalThis.setInterval = ((handler: () => void, delay?: number) => {
  const stack = new Error().stack ?? ''
  const id = setInterval(handler, delay)
  if (isOwnCode(stack)) left.set(`interval ${id}`, `an interval of ${delay} ms`)
  return id
}) as typeof globalThis.setInterval
globalThis.clearInterval = ((id: Parameters<typeof clearInterval>[0]) => {
  left.delete(`interval ${id}`)
  clearInterval(id)
}) as typeof globalThis.clearInterval

beforeEach(() => left.clear())
afterEach(() => {
  cleanup()
  localStorage.clear()
  sessionStorage.clear()
  expect([...left.values()], 'left behind by the test').toEqual([])
})
