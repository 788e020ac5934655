import { type LoaderFunctionArgs, redirect } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { adoptStoredTokens, getAuthState } from '@/core/session/auth-state'
import { decodeJwtUser } from '@/core/session/jwt'
import { leadBack } from './lead-back'

type Visit = Pick<LoaderFunctionArgs, 'request'>

/** Sends signed-out users to the sign-in page. An expired token passes: the first request renews it. */
export function requireAuthLoader({ request }: Visit) {
  return hasSession() ? null : redirect(leadBack(AppRoute.LOGIN, new URL(request.url)))
}

/** The same for the choice of a PBX, which follows every sign-in: that leads on to where the choice would have. */
export function requireAuthForChoiceLoader({ request }: Visit) {
  const { search } = new URL(request.url)
  return hasSession() ? null : redirect(AppRoute.LOGIN + search)
}

function hasSession(): boolean {
  // Another window may have signed the user in, and word of it not have come yet.
  adoptStoredTokens()
  return decodeJwtUser(getAuthState().appSessionJwts?.access_token) !== undefined
}
