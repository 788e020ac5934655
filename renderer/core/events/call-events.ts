// What the rest of the page needs to know of calls. Components of `ui` can't import the phone.
import type { EventType } from './event-bus'

interface CallEvents {
  /** An incoming call begins to ring, or the user places one. */
  CALL_STARTED: EventType<undefined>
  /** The user places, accepts or resumes a call, in this tab or another: the remote party hears the room. */
  CONVERSATION_STARTED: EventType<undefined>
}

export const CallEventType: CallEvents = {
  CALL_STARTED: 'CALL_STARTED',
  CONVERSATION_STARTED: 'CONVERSATION_STARTED',
}
