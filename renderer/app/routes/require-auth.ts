import { type LoaderFunctionArgs, redirect } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { adoptStoredTokens, getAuthState } from '@/core/session/auth-state'
import { decodeJwtUser } from '@/core/session/jwt'
import { addReturnUrl } from './return-url'

type LoaderArguments = Pick<LoaderFunctionArgs, 'request'>

/** Sends signed-out users to the sign-in page. Accepts an expired token, because the first request refreshes it. */
export function requireAuthLoader({ request }: LoaderArguments) {
  return hasSession() ? null : redirect(addReturnUrl(AppRoute.LOGIN, new URL(request.url)))
}

/**
 * Sends signed-out users from the PBX selection to the sign-in page. Its `returnUrl` stays the same, because the PBX
 * selection follows each sign-in.
 */
export function requireAuthForPbxSelectionLoader({ request }: LoaderArguments) {
  const { search } = new URL(request.url)
  return hasSession() ? null : redirect(AppRoute.LOGIN + search)
}

function hasSession(): boolean {
  // Another window may have signed the user in before this one received the storage event.
  adoptStoredTokens()
  return decodeJwtUser(getAuthState().appSessionJwts?.access_token) !== undefined
}
