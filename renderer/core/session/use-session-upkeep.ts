import { useEffect } from 'react'
import { followLocalStorage } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { compareStoredTokens, isSignedIn } from './auth-state'
import { getLegacyApiClient } from './legacy-client'
import { isSessionExpired } from './session-expiry'
import { useSessionAnalytics } from './use-session-analytics'

/** What a page owes the session as long as it lives. The root component of every window calls it. */
export function useSessionUpkeep(): void {
  useSessionAnalytics()
  useEffect(() => followLocalStorage(StorageKey.AuthData, leaveWithSignOut), [])
  useEffect(() => {
    const { flushRateLimits } = getLegacyApiClient()
    window.addEventListener('pagehide', flushRateLimits)
    return () => window.removeEventListener('pagehide', flushRateLimits)
  }, [])
}

/** Another window has signed the user out. A page that shows its expired session is left standing. */
function leaveWithSignOut(): void {
  if (isSignedIn() && !isSessionExpired() && compareStoredTokens() === 'foreign') location.reload()
}
