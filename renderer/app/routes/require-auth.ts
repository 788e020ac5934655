import { type LoaderFunctionArgs, redirect } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { readStoredAuthData } from '@/core/session/auth-state'
import { decodeJwtUser } from '@/core/session/jwt'

/**
 * Sends signed-out users to the sign-in page, which leads them back here. An expired token passes: the first
 * request renews it.
 */
export function requireAuthLoader({ request }: Pick<LoaderFunctionArgs, 'request'>) {
  const authData = readStoredAuthData()
  if (decodeJwtUser(authData.appSessionJwts?.access_token)) return authData
  const { pathname, search } = new URL(request.url)
  const address = pathname + search
  return redirect(
    address === AppRoute.HOME ? AppRoute.LOGIN : `${AppRoute.LOGIN}?returnUrl=${encodeURIComponent(address)}`,
  )
}
