import { clearAllAuthenticationData, getAuthState } from './auth-state'
import { forgetFormerUser } from './former-user'
import { isJwtExpired } from './jwt'

/** Once at page start, before any route is entered: whether the kept session may still be good. */
export function checkStartupToken(): boolean {
  const { access_token: accessToken, refresh_token: refreshToken } = getAuthState().appSessionJwts ?? {}
  if (!accessToken) {
    // Not at once: to tell an open console where this is said, the browser would read the whole script a second time.
    setTimeout(() => console.log('No access token on startup'))
    return false
  }
  forgetFormerUser()
  if (!isJwtExpired(accessToken)) return true
  if (refreshToken) {
    console.log('Expired access token detected, will be refreshed on first API call')
    return true
  }
  console.warn('Expired token with no refresh token, clearing auth state')
  clearAllAuthenticationData()
  return false
}
