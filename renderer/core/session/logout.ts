import { resetAnalytics } from '@/core/analytics/analytics-session'
import { AuthAnalyticsEvent } from '@/core/analytics/authentication-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { queryClient } from '@/core/cache/query-client'
import { Logger } from '@/core/logging/logger'
import { StorageKey } from '@/core/storage/storage-keys'
import { clearAllAuthenticationData, compareStoredTokens, isSignedIn } from './auth-state'
import { reloadAfterSignOut } from './reload-after-sign-out'
import { isSessionExpired } from './session-expiry'
import { clearStoredUserData } from './stored-user-data'

const logger = new Logger('AuthenticationState')

/** Signs the user out in all windows. */
export function logout(): void {
  if (!isSignedIn()) return
  if (compareStoredTokens() === 'foreign') {
    // Another user has signed in since this page was loaded, and must stay signed in.
    location.reload()
    return
  }
  const hasSessionExpired = isSessionExpired()
  clearAllAuthenticationData()
  reloadAfterSignOut({ hasSessionExpired })
  telemetry.track(AnalyticsNamespace.AUTHENTICATION, AuthAnalyticsEvent.LogoutSuccess)
  queryClient.clear()
  resetAnalytics()
  localStorage.removeItem(StorageKey.AuthData)
  // After an expired session, the same user usually signs in again and continues. If another user signs in,
  // `clearStoredDataIfUserChanged` removes the data.
  if (hasSessionExpired) return
  logger.info('Logout: clearing user-session-data (intentional)')
  clearStoredUserData()
}
