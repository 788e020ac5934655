import { AppRoute } from '@/core/page/app-route'
import { isAppPath } from '@/core/page/link-target'
import { findShellRoute } from '../links/shell-routes'

/** Where the user wanted to go before signing in; the start page when that is no screen of the signed-in app. */
export function findReturnPath(returnUrl: string | null): string {
  if (!returnUrl || !isAppPath(returnUrl)) return AppRoute.HOME
  const { pathname } = new URL(returnUrl, location.href)
  return findShellRoute(pathname) ? AppRoute.HOME : returnUrl
}
