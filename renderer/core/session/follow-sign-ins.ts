import { followLocalStorage } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import {
  adoptStoredTokens,
  compareStoredTokens,
  hasGivenUpElsewhere,
  isSignedIn,
  readStoredAuthData,
} from './auth-state'
import { leavePage } from './leave-page'
import { hasSessionExpiredDialog, isSessionExpired, setSessionExpired } from './session-expiry'

/** Keeps the page with whoever signs in or out in another window. Returns how to stop. */
export function followSignIns(): () => void {
  const follow = () => {
    if (!isSignedIn()) adoptStoredTokens()
    else if (compareStoredTokens() === 'foreign') {
      if (!mayStand()) leavePage()
    } else if (hasGivenUpElsewhere() && hasSessionExpiredDialog()) {
      // Before somebody signs in again over there: this page would be taken for one that was signed out.
      setSessionExpired(true)
    }
  }
  // The popup begins to listen only once it is idle: somebody may have come or gone before.
  follow()
  const unfollow = followLocalStorage(StorageKey.AuthData, follow)
  // A page that the browser has kept for "Back" has heard of nothing meanwhile.
  window.addEventListener('pageshow', follow)
  return () => {
    unfollow()
    window.removeEventListener('pageshow', follow)
  }
}

/** A page that shows its expired session is left standing, until somebody else takes its user's place. */
function mayStand(): boolean {
  return isSessionExpired() && readStoredAuthData().appSessionJwts === undefined
}
