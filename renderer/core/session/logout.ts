import { resetAnalytics } from '@/core/analytics/analytics-session'
import { AuthAnalyticsEvent } from '@/core/analytics/authentication-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { queryClient } from '@/core/cache/query-client'
import { Logger } from '@/core/logging/logger'
import { StorageKey } from '@/core/storage/storage-keys'
import { clearAllAuthenticationData, compareStoredTokens, isSignedIn } from './auth-state'
import { forgetUser } from './former-user'
import { leavePage } from './leave-page'
import { isSessionExpired } from './session-expiry'

const logger = new Logger('AuthenticationState')

/** Signs the user out, here and in every other window. */
export function logout(): void {
  if (!isSignedIn()) return
  if (compareStoredTokens() === 'foreign') {
    // This page is a leftover. Who has signed in since stays signed in.
    location.reload()
    return
  }
  const isComingBack = isSessionExpired()
  clearAllAuthenticationData()
  leavePage({ isComingBack })
  telemetry.track(AnalyticsNamespace.AUTHENTICATION, AuthAnalyticsEvent.LogoutSuccess)
  queryClient.clear()
  resetAnalytics()
  localStorage.removeItem(StorageKey.AuthData)
  // Whoever only has to sign in again finds what they had begun. Somebody else who signs in clears it away.
  if (isComingBack) return
  logger.info('Logout: clearing user-session-data (intentional)')
  forgetUser()
}
