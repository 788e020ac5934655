import { AuthEventType } from '@/core/events/auth-events'
import { EmitterService } from '@/core/events/event-bus'

const RELOAD_DELAY_MS = 100

let isLeaving = false

/** For what would ask whether to stay: there is nobody left who could. */
export function isPageLeaving(): boolean {
  return isLeaving
}

/** The page's user has gone. What they had here ends first, or the browser would ask whether to leave a call. */
export function leavePage({ isComingBack = false } = {}): void {
  isLeaving = true
  EmitterService.emit(AuthEventType.USER_LOGGED_OUT)
  setTimeout(() => {
    // Whoever signs in next is led to the same page, but not to whom its last user has searched for.
    if (!isComingBack) history.replaceState(null, '', location.pathname)
    location.reload()
  }, RELOAD_DELAY_MS)
}
