import { clearAllAuthenticationData, getAuthState } from './auth-state'
import { isJwtExpired } from './jwt'
import { clearStoredDataIfUserChanged } from './stored-user-data'

/**
 * Returns whether the stored tokens may still be valid, and removes them if not. Also removes the data of a former
 * user. Called once when the page starts, before any route renders.
 */
export function checkStartupToken(): boolean {
  const { access_token: accessToken, refresh_token: refreshToken } = getAuthState().appSessionJwts ?? {}
  if (!accessToken) {
    // The message is delayed because, with open developer tools, the browser parses the whole script again to find the
    // source position.
    setTimeout(() => console.log('No access token on startup'))
    return false
  }
  clearStoredDataIfUserChanged()
  if (!isJwtExpired(accessToken)) return true
  if (refreshToken) {
    console.log('Expired access token detected, will be refreshed on first API call')
    return true
  }
  console.warn('Expired token with no refresh token, clearing auth state')
  clearAllAuthenticationData()
  return false
}
