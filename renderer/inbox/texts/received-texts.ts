// The texts that events have reported since the selected PBX was opened, by thread.
import type { RealtimePayloads } from '@/core/service/realtime-frames'

/** A text that an event has reported. */
export interface ReportedText {
  payload: RealtimePayloads['MessageReceived']
  eventId: number | undefined
}

interface ReceivedTexts {
  /** Texts stay here until a response contains an unread one, because their events may come too early. */
  reported: ReportedText[]
  /** Whether the thread hasn't been fetched since the last event. */
  isUnfetched: boolean
  /** The latest message when the thread was last fetched. A later one is new to the user. */
  latestMessageId?: number | undefined
}

export const receivedTexts = new Map<number, ReceivedTexts>()

/** Returns whether an event has reported a new message of this thread that hasn't been fetched yet. */
export function hasUnfetchedMessages(threadId: number): boolean {
  return receivedTexts.get(threadId)?.isUnfetched === true
}
