// What every renderer test starts from, and what it must leave behind: nothing.
import { focusManager, onlineManager } from '@tanstack/react-query'
import { cleanup, configure } from '@testing-library/react'
import { afterEach, beforeEach, expect, vi } from 'vitest'
import settings from './core/platform/deployment.json'
import { watchPage } from './test-page'

const { traces, wipe } = watchPage()
vi.restoreAllMocks()
vi.clearAllMocks()
vi.useRealTimers()
vi.unstubAllGlobals()
vi.resetModules()
await wipe()
// Libraries stay as they are, and these two remember what a test has told them.
onlineManager.setOnline(true)
focusManager.setFocused(undefined)

// On a busy machine a second is soon over.
configure({ asyncUtilTimeout: 5000 })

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

// A component that goes must take its listeners and intervals along.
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
