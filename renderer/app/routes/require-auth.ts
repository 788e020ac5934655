import { type LoaderFunctionArgs, redirect } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { readStoredAuthData } from '@/core/session/auth-state'
import { decodeJwtUser } from '@/core/session/jwt'
import { leadBack } from './lead-back'

/** Sends signed-out users to the sign-in page. An expired token passes: the first request renews it. */
export function requireAuthLoader({ request }: Pick<LoaderFunctionArgs, 'request'>) {
  const authData = readStoredAuthData()
  if (decodeJwtUser(authData.appSessionJwts?.access_token)) return authData
  return redirect(leadBack(AppRoute.LOGIN, new URL(request.url)))
}
