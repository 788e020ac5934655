import { AuthEventType } from '@/core/events/auth-events'
import { EmitterService } from '@/core/events/event-bus'

const RELOAD_DELAY_MS = 100

/** The page's user has gone. What they had here ends first, or the browser would ask whether to leave a call. */
export function leavePage(): void {
  EmitterService.emit(AuthEventType.USER_LOGGED_OUT)
  setTimeout(() => location.reload(), RELOAD_DELAY_MS)
}
