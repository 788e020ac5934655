// Opens pages in the desktop app instead of the browser, if the user has enabled that.
import { getDefaultStore } from 'jotai'
import {
  DesktopLinkMode,
  desktopLinkPreferenceAtom,
  getDesktopLinkMode,
  launchAppLink,
  toAppLink,
} from '@/core/desktop/app-links'
import { AppRoute } from '@/core/page/app-route'
import { isDesktopApp } from '@/core/platform/platform'
import { StorageKey } from '@/core/storage/storage-keys'
import { isAllowedDeepLinkPath, sanitizeAppDeepLink, sanitizeAppPath } from './app-path'
import { findUnlinkableRouteForPath } from './unlinkable-routes'

/**
 * Launches the desktop app with the current address, and changes the address to a page that says so. Must run once per
 * page load, before the router is created. Returns the launched path, or null if the page stays in the browser.
 */
export function handleDesktopHandoff(): string | null {
  const mode = getDesktopLinkMode(getDefaultStore().get(desktopLinkPreferenceAtom))
  if (isDesktopApp() || mode !== DesktopLinkMode.Always || !isFreshVisit() || hasHandedOff()) return null
  const { pathname, search, hash } = location
  const path = sanitizeAppPath(pathname + search + hash)
  const isForBrowser =
    new URLSearchParams(search).get('web') === '1' || findUnlinkableRouteForPath(pathname) !== undefined
  if (path === null || isForBrowser) return null
  const link = toAppLink(path)
  const target = sanitizeAppDeepLink(link)
  if (target === null || !isAllowedDeepLinkPath(target)) return null
  markDesktopHandoff()
  launchAppLink(link)
  const notice = `${AppRoute.OPENED_IN_DESKTOP}?${new URLSearchParams({ to: path })}`
  history.replaceState(history.state, '', notice)
  return path
}

/** Makes this tab keep its pages in the browser from now on. */
export function markDesktopHandoff(): void {
  try {
    sessionStorage.setItem(StorageKey.DesktopAppHandoff, '1')
  } catch {
    // Without storage, `hasHandedOff` returns true, so the tab keeps its pages as well.
  }
}

function hasHandedOff(): boolean {
  try {
    return sessionStorage.getItem(StorageKey.DesktopAppHandoff) === '1'
  } catch {
    return true
  }
}

/**
 * Returns whether the address was typed or opened from another site. Reloading, going back and links inside the app
 * don't count.
 */
function isFreshVisit(): boolean {
  const [visit] = performance.getEntriesByType('navigation')
  const isNavigation = visit instanceof PerformanceNavigationTiming && visit.type === 'navigate'
  return (
    isNavigation &&
    (!URL.canParse(document.referrer) || new URL(document.referrer).origin !== location.origin)
  )
}
