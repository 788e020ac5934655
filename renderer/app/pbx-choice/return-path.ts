import { AppRoute } from '@/core/page/app-route'
import { isAppPath } from '@/core/page/link-target'

/** Where the user wanted to go before signing in; the start page when that lies outside the app. */
export function findReturnPath(returnUrl: string | null): string {
  return returnUrl && isAppPath(returnUrl) ? returnUrl : AppRoute.HOME
}
