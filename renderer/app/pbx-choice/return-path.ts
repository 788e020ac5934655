import { findUnlinkableRouteForPath } from '@/app/links/unlinkable-routes'
import { AppRoute } from '@/core/page/app-route'
import { isAppPath } from '@/core/page/link-target'

/**
 * Returns `returnUrl`, the address that the user opened before signing in, or the start page if it is no page for
 * signed-in users.
 */
export function getReturnPathOrHome(returnUrl: string | null | undefined): string {
  if (!returnUrl || !isAppPath(returnUrl)) return AppRoute.HOME
  const { pathname } = new URL(returnUrl, location.href)
  return findUnlinkableRouteForPath(pathname) ? AppRoute.HOME : returnUrl
}
