import { AppRoute } from '@/core/page/app-route'

/** Where the user wanted to go before signing in; the start page when that lies outside the app. */
export function findReturnPath(returnUrl: string | null): string {
  if (!returnUrl?.startsWith('/')) return AppRoute.HOME
  // Read as the browser will read it: `//host` and `/\host` name another site.
  const isInApp =
    URL.canParse(returnUrl, location.href) && new URL(returnUrl, location.href).host === location.host
  return isInApp ? returnUrl : AppRoute.HOME
}
