// Hands the page that somebody has opened in a browser over to the desktop app, where they want that.
import { getDefaultStore } from 'jotai'
import {
  DesktopLinkMode,
  desktopAppDetectionAtom,
  getDesktopLinkMode,
  launchAppLink,
  toAppLink,
} from '@/core/desktop/app-links'
import { AppRoute } from '@/core/page/app-route'
import { isDesktopApp } from '@/core/platform/platform'
import { StorageKey } from '@/core/storage/storage-keys'
import { isAllowedDeepLinkPath, sanitizeAppDeepLink, sanitizeAppPath } from './app-path'
import { findShellRoute } from './shell-routes'

/**
 * Once for each page, before there is a router: launches the desktop app with this address and shows a page that
 * says so in its place. Gives the address, or null when the browser keeps it.
 */
export function handleDesktopHandoff(): string | null {
  const mode = getDesktopLinkMode(getDefaultStore().get(desktopAppDetectionAtom))
  if (isDesktopApp() || mode !== DesktopLinkMode.Always || !isFreshVisit() || hasHandedOver()) return null
  const { pathname, search, hash } = location
  const path = sanitizeAppPath(pathname + search + hash)
  const isForBrowser =
    new URLSearchParams(search).get('web') === '1' || findShellRoute(pathname) !== undefined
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

/** From now on this tab keeps its pages. */
export function markDesktopHandoff(): void {
  try {
    sessionStorage.setItem(StorageKey.DesktopAppHandoff, '1')
  } catch {
    // Without storage a tab never hands anything over.
  }
}

function hasHandedOver(): boolean {
  try {
    return sessionStorage.getItem(StorageKey.DesktopAppHandoff) === '1'
  } catch {
    return true
  }
}

/** The address was typed or opened from elsewhere; nobody reloads, goes back or moves about in the app. */
function isFreshVisit(): boolean {
  const [visit] = performance.getEntriesByType('navigation')
  const isNavigation = visit instanceof PerformanceNavigationTiming && visit.type === 'navigate'
  return (
    isNavigation &&
    (!URL.canParse(document.referrer) || new URL(document.referrer).origin !== location.origin)
  )
}
