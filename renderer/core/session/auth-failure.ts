// Decides whether the session ends after a request whose tokens the service rejected.
import type { AuthFailure } from '@/core/http/auth-interceptors'
import { addAuthResultBreadcrumb } from './auth-result'
import { adoptStoredTokens, clearRefreshToken, compareStoredTokens, isSignedIn } from './auth-state'
import { logout } from './logout'
import { canShowSessionExpiredDialog, isSessionExpired, setSessionExpired } from './session-expiry'
import type { TokenRefresh } from './token-refresh'

/** Ends the session, unless the tokens could not be refreshed for a reason that may be temporary. */
export function endSessionAfterAuthFailure({ type }: AuthFailure, tokenRefresh: TokenRefresh): void {
  const isInvalid = type === 'invalid_authentication'
  addAuthResultBreadcrumb(isInvalid ? 'INVALID_AUTHENTICATION' : 'REFRESH_APP_SESSION_JWTS', false)
  const isTemporary =
    !isInvalid && !tokenRefresh.isRefreshTokenRejected() && !tokenRefresh.isRefreshFailingRepeatedly()
  if (!isTemporary && isSignedIn() && !isSessionExpired()) endSession(tokenRefresh)
}

function endSession(tokenRefresh: TokenRefresh): void {
  const stored = compareStoredTokens()
  if (stored === 'newer') {
    adoptStoredTokens()
  } else if (stored === 'foreign') {
    location.reload()
  } else if (canShowSessionExpiredDialog()) {
    if (tokenRefresh.isRefreshTokenRejected()) clearRefreshToken()
    setSessionExpired(true)
  } else {
    logout()
  }
}
