// Call events and state for code that can't import the phone, such as the components in `ui`.
import { atom } from 'jotai'
import type { TypedEventName } from './event-bus'

interface CallEvents {
  /** An incoming call starts to ring, or the user makes a call. */
  CALL_STARTED: TypedEventName<undefined>
  /** The user makes, accepts or resumes a call in any tab, so the remote party can hear sounds of the app. */
  CONVERSATION_STARTED: TypedEventName<undefined>
}

export const CallStartEventType: CallEvents = {
  CALL_STARTED: 'CALL_STARTED',
  CONVERSATION_STARTED: 'CONVERSATION_STARTED',
}

/** Whether the remote party of a call in this tab hears the user, or will as soon as it answers. */
export const isInConversationAtom = atom(false)
