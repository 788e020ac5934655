// Gives each renderer test the same initial state, and fails a test that leaves listeners or timers behind.
import { focusManager, onlineManager } from '@tanstack/react-query'
import { cleanup, configure } from '@testing-library/react'
import { afterEach, beforeEach, expect, vi } from 'vitest'
import settings from './core/platform/deployment.json'
import { getTestPageLeakTracker } from './test-page'

const { traces, wipe } = getTestPageLeakTracker()
vi.restoreAllMocks()
vi.clearAllMocks()
vi.useRealTimers()
vi.unstubAllGlobals()
vi.resetModules()
await wipe()
// Modules of libraries aren't reset, and these two keep the state that a test has set.
onlineManager.setOnline(true)
focusManager.setFocused(undefined)

// The default of one second is too short on a busy machine.
configure({ asyncUtilTimeout: 5000 })

const element = document.createElement('script')
element.type = 'application/json'
element.id = 'deployment'
element.textContent = JSON.stringify(settings)
document.head.append(element)

// Loads all texts, as on a signed-in page. The import must follow the settings above, which it reads.
await import('./core/texts/all-texts')

// jsdom has no layout, so elements never change their size.
globalThis.ResizeObserver = class {
  observe() {}
  unobserve() {}
  disconnect() {}
}

// jsdom can't play media, and prints an error for each attempt.
Object.assign(HTMLMediaElement.prototype, { play: async () => {}, pause: () => {}, load: () => {} })

// A component must remove its listeners and intervals when it unmounts.
let before = new Set<string>()
beforeEach(() => {
  before = new Set(traces.keys())
})
afterEach(() => {
  cleanup()
  localStorage.clear()
  sessionStorage.clear()
  const left = [...traces].filter(([key, trace]) => trace.isOwn && !before.has(key))
  expect(
    left.map(([, { name }]) => name),
    'left behind by the test',
  ).toEqual([])
})
