import { watchLocalStorageInOtherTabs } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import {
  adoptStoredTokens,
  compareStoredTokens,
  hasSessionExpiredInOtherWindow,
  isSignedIn,
  readStoredAuthData,
} from './auth-state'
import { reloadAfterSignOut } from './reload-after-sign-out'
import { canShowSessionExpiredDialog, isSessionExpired, setSessionExpired } from './session-expiry'

/** Updates this page after a sign-in or sign-out in another window. Returns a function that unsubscribes. */
export function watchSignInsInOtherWindows(): () => void {
  const handleChange = ({ isStorageCleared = false } = {}) => {
    // The user may clear the data of this site during a call or with an open form, which a reload would end.
    if (isStorageCleared && isSignedIn() && canShowSessionExpiredDialog()) setSessionExpired(true)
    if (!isSignedIn()) adoptStoredTokens()
    else if (compareStoredTokens() === 'foreign') {
      if (!canStayOpen()) reloadAfterSignOut()
    } else if (hasSessionExpiredInOtherWindow() && canShowSessionExpiredDialog()) {
      // The session has expired in another window. This page must show that before the user signs in again there.
      // Otherwise it would look like a page whose user has signed out.
      setSessionExpired(true)
    }
  }
  // The popup subscribes only when it is idle, so a user may have signed in or out before.
  handleChange()
  const unsubscribe = watchLocalStorageInOtherTabs(StorageKey.AuthData, handleChange)
  // A page that was in the back/forward cache has missed all storage events.
  const handlePageShow = () => handleChange()
  window.addEventListener('pageshow', handlePageShow)
  return () => {
    unsubscribe()
    window.removeEventListener('pageshow', handlePageShow)
  }
}

/** Returns whether the page can stay open: it shows the "session expired" dialog, and no other user has signed in. */
function canStayOpen(): boolean {
  return isSessionExpired() && readStoredAuthData().appSessionJwts === undefined
}
