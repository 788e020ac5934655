/*
 * Renders the two pages that accompany a launch of the desktop app, and checks which links they
 * launch and where they lead. `openPage` mounts them in a memory router whose catch-all route
 * renders nothing, so a target address can be checked without its screen. Launches are observed as
 * elements appended to the body.
 */
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { DesktopLinkMode, desktopLinkPreferenceAtom } from '@/core/desktop/app-links'
import { OpenAppPage } from './open-app-page'
import { OpenedInDesktopPage } from './opened-in-desktop-page'

function openPage(address: string) {
  const routes = [
    { path: '/open', element: <OpenAppPage /> },
    { path: '/opened-in-desktop', element: <OpenedInDesktopPage /> },
    { path: '*', element: null },
  ]
  // The router starts at the last entry, so `address` is shown with `/before` behind it in the
  // history.
  const router = createMemoryRouter(routes, { initialEntries: ['/before', address] })
  render(<RouterProvider router={router} />)
  // Reads the router when called, not when the page opens, so it returns the address after later
  // clicks and redirects.
  return () => router.state.location.pathname + router.state.location.search
}

const append = vi.spyOn(document.body, 'append')
/**
 * `append` accepts strings as well as nodes, so `Object` is used to read `src` without narrowing
 * the type.
 */
const getLaunchedLinks = () => append.mock.calls.map(([frame]) => Object(frame).src)
const clickButton = (name: string) => userEvent.click(screen.getByRole('button', { name }))

beforeEach(() => void vi.stubGlobal('fetch', vi.fn().mockRejectedValue(new Error('offline'))))
afterEach(() => {
  vi.unstubAllGlobals()
  append.mockClear()
})

// `toString` is a name that plain objects inherit. It must be treated like any other unknown
// target and lead to the link with `?check`.
it.each([
  ['/open', 'vantri://settings/updates?check'],
  ['/open?to=release-notifications', 'vantri://settings/updates'],
  ['/open?to=toString', 'vantri://settings/updates?check'],
])('%s launches %s, and again after a click', async (address, link) => {
  openPage(address)
  expect(getLaunchedLinks()).toEqual([link])
  await clickButton('Open desktop app')
  expect(getLaunchedLinks()).toEqual([link, link])
})

it('continues in the browser, and can stop opening links in the desktop app', async () => {
  // The stored JSON at the end lacks `lastDismissDate`, because choosing to stop replaces the
  // whole preference instead of merging into it.
  getDefaultStore().set(desktopLinkPreferenceAtom, { mode: DesktopLinkMode.Always, lastDismissDate: '2026' })
  const getPath = openPage('/opened-in-desktop?to=%2Fvoicemails%2F3%3Fa%3Db')
  await clickButton('Try again')
  expect(getLaunchedLinks()).toEqual(['vantri://voicemails/3?a=b'])
  await clickButton('Stop opening links in the desktop app')
  expect(getPath()).toBe('/voicemails/3?a=b')
  expect(sessionStorage.getItem('desktopAppHandoff')).toBe('1')
  expect(localStorage.getItem('desktopAppDetection')).toBe('{"mode":"ask"}')
})

// Browsers read `//evil.example/a` as an address on another host. Its empty first segment makes
// `sanitizeAppPath` return null, so the page falls back to `/`. The colon in `https:` has the same
// effect.
it.each([
  ['?to=%2Fcalls%2Fa(b)', '/'],
  ['', '/'],
  ['?to=https%3A%2F%2Fevil.example', '/'],
  ['?to=%2F%2Fevil.example%2Fa', '/'],
])('continues from "%s" only to %s', async (search, target) => {
  const getPath = openPage(`/opened-in-desktop${search}`)
  // The button to stop appears only while the mode is `Always`.
  expect(screen.queryByText(/Stop opening/)).toBeNull()
  await clickButton('Continue in browser')
  expect(getPath()).toBe(target)
})

it('redirects at once in the desktop app', async () => {
  vi.stubGlobal('vantri', { getPartnerId: async () => null })
  const getPath = openPage('/opened-in-desktop?to=%2Ffaxes')
  // No click is needed here: rendering the page is enough to redirect.
  await waitFor(() => expect(getPath()).toBe('/faxes'))
})
