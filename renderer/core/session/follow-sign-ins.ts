import { followLocalStorage } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { adoptStoredTokens, compareStoredTokens, isSignedIn, readStoredAuthData } from './auth-state'
import { leavePage } from './leave-page'
import { isSessionExpired } from './session-expiry'

/** Keeps the page with whoever signs in or out in another window. Returns how to stop. */
export function followSignIns(): () => void {
  const follow = () => {
    if (!isSignedIn()) adoptStoredTokens()
    else if (compareStoredTokens() === 'foreign' && !mayStand()) leavePage()
  }
  // The popup begins to listen only once it is idle: somebody may have come or gone before.
  follow()
  return followLocalStorage(StorageKey.AuthData, follow)
}

/** A page that shows its expired session is left standing, until somebody else takes its user's place. */
function mayStand(): boolean {
  return isSessionExpired() && readStoredAuthData().appSessionJwts === undefined
}
