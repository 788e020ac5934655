import { AuthEventType } from '@/core/events/auth-events'
import { EmitterService } from '@/core/events/event-bus'

const RELOAD_DELAY_MS = 100

let isReloading = false

/** Returns whether the page is reloading after a sign-out. Components must not ask for confirmation then. */
export function isReloadingAfterSignOut(): boolean {
  return isReloading
}

/** Reloads the page after a sign-out. Ends phone calls first, or the browser would ask whether to leave the page. */
export function reloadAfterSignOut({ hasSessionExpired = false } = {}): void {
  isReloading = true
  EmitterService.emit(AuthEventType.USER_LOGGED_OUT)
  setTimeout(() => {
    // The next user gets to the same page, but without the search of this one.
    if (!hasSessionExpired) history.replaceState(null, '', location.pathname)
    location.reload()
  }, RELOAD_DELAY_MS)
}
