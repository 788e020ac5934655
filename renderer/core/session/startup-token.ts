import { clearAllAuthenticationData, getAuthState } from './auth-state'
import { isJwtExpired } from './jwt'

/** Once at page start, before any route is entered: whether the kept session may still be good. */
export function checkStartupToken(): boolean {
  const { access_token: accessToken, refresh_token: refreshToken } = getAuthState().appSessionJwts ?? {}
  if (!accessToken) {
    console.log('No access token on startup')
    return false
  }
  if (!isJwtExpired(accessToken)) return true
  if (refreshToken) {
    console.log('Expired access token detected, will be refreshed on first API call')
    return true
  }
  console.warn('Expired token with no refresh token, clearing auth state')
  clearAllAuthenticationData()
  return false
}
