/*
 * Simulates page loads to check when `handleDesktopHandoff` passes an address to the desktop app
 * and when the page stays in the browser. `visit` sets the address, the kind of navigation and the
 * referrer, and the launched links are read from the iframes in the document. The preference and
 * the mark in `sessionStorage` outlast a visit, so visits within a test affect each other.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { DesktopLinkMode, desktopLinkPreferenceAtom } from '@/core/desktop/app-links'
import { handleDesktopHandoff } from './desktop-handoff'

/**
 * The code under test checks the navigation entry with `instanceof`, so the faked entry must be an
 * instance of the class that is stubbed as the global one.
 */
class MockNavigationTiming {
  constructor(readonly type: string) {}
}

const getLaunchedLinks = () => [...document.querySelectorAll('iframe')].map(frame => frame.src)

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('PerformanceNavigationTiming', MockNavigationTiming)
  getDefaultStore().set(desktopLinkPreferenceAtom, { mode: DesktopLinkMode.Always })
})
afterEach(() => {
  // Pending timers must run before the real clock returns, or their callbacks would be lost.
  vi.runAllTimers()
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  history.replaceState(null, '', '/')
})

function visit(address: string, { type = 'navigate', referrer = '' } = {}) {
  history.replaceState(null, '', address)
  vi.spyOn(performance, 'getEntriesByType').mockReturnValue([Object(new MockNavigationTiming(type))])
  vi.spyOn(document, 'referrer', 'get').mockReturnValue(referrer)
  return handleDesktopHandoff()
}

it('opens a page from another site in the desktop app, once per tab', () => {
  expect(visit('/voicemails/3?a=b', { referrer: 'https://mail.example/' })).toBe('/voicemails/3?a=b')
  expect(getLaunchedLinks()).toEqual(['vantri://voicemails/3?a=b'])
  expect(location.pathname + location.search).toBe('/opened-in-desktop?to=%2Fvoicemails%2F3%3Fa%3Db')
  // `/faxes/4` would qualify on its own, but the first visit has marked the tab, so the number of
  // launched links stays at 1.
  expect([visit('/faxes/4'), getLaunchedLinks().length]).toEqual([null, 1])
})

it.each([
  ['a reload', '/voicemails/3', { type: 'reload' }],
  ['a link inside the app', '/voicemails/3', { referrer: `${location.origin}/calls` }],
  ['an address with web=1', '/voicemails/3?web=1', {}],
  ['a public page', '/login?returnUrl=%2Fcalls', {}],
  ['an unknown page', '/billing', {}],
  ['an unsafe address', '/calls/a(b)', {}],
])('keeps %s in the browser', (_what, address, options) => {
  // The empty `sessionStorage` shows that a page kept in the browser doesn't mark the tab, so a
  // later visit can still be handed over.
  expect([visit(address, options), getLaunchedLinks(), sessionStorage.length]).toEqual([null, [], 0])
})

it('keeps all pages in the browser by default, and in the desktop app itself', () => {
  vi.stubGlobal('vantri', {})
  expect(visit('/calls')).toBeNull()
  vi.stubGlobal('vantri', undefined)
  getDefaultStore().set(desktopLinkPreferenceAtom, {})
  expect(visit('/calls')).toBeNull()
  getDefaultStore().set(desktopLinkPreferenceAtom, { mode: DesktopLinkMode.Always })
  // Proves that the two earlier results came from the shell and the preference, not from a mark
  // left in the tab.
  expect(visit('/calls')).toBe('/calls')
})
