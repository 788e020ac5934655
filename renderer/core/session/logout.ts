import { resetAnalytics } from '@/core/analytics/analytics-session'
import { AuthAnalyticsEvent } from '@/core/analytics/authentication-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { queryClient } from '@/core/cache/query-client'
import { AuthEventType } from '@/core/events/auth-events'
import { EmitterService } from '@/core/events/event-bus'
import { Logger } from '@/core/logging/logger'
import { clearLeanPopupEnabled } from '@/core/storage/lean-popup'
import { StorageKey } from '@/core/storage/storage-keys'
import { clearAllAuthenticationData, compareStoredTokens, isSignedIn } from './auth-state'
import { clearUserSession } from './user-session-record'

const RELOAD_DELAY_MS = 100

const logger = new Logger('AuthenticationState')

/** Signs the user out, here and in every other window. */
export function logout(): void {
  if (!isSignedIn()) return
  if (compareStoredTokens() === 'foreign') {
    // This page is a leftover. Who has signed in since stays signed in.
    location.reload()
    return
  }
  clearAllAuthenticationData()
  EmitterService.emit(AuthEventType.USER_LOGGED_OUT)
  telemetry.track(AnalyticsNamespace.AUTHENTICATION, AuthAnalyticsEvent.LogoutSuccess)
  queryClient.clear()
  resetAnalytics()
  localStorage.removeItem(StorageKey.AuthData)
  // Whoever signs in next has numbers of their own.
  localStorage.removeItem(StorageKey.LastUsedOutboundPhoneNumber)
  clearLeanPopupEnabled()
  logger.info('Logout: clearing user-session-data (intentional)')
  clearUserSession()
  setTimeout(() => location.reload(), RELOAD_DELAY_MS)
}
