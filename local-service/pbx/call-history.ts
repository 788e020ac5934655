// The interface by which the PBX reports its calls to the call history.
import type { SeedExtension } from '../seed'
import type { ConversationParty } from './conversation'

/** A party of a call: an extension or an external number. */
export interface CallPartyInfo {
  number: string
  name: string
  extension?: SeedExtension | undefined
}

interface StartedCall {
  pbxId: number
  from: CallPartyInfo
  to: CallPartyInfo
}

interface HistoryEntry {
  answer: () => void
  /** Ends the entry: with 200 after an answered call, otherwise with the status that the caller received. */
  end: (status: number) => void
}

export type HistoryEntryStarter = (call: StartedCall) => HistoryEntry

/** Marks a call as answered, and ends its entry when this party leaves the call. */
export function trackAnsweredCall(entry: HistoryEntry, { endSignal }: ConversationParty): void {
  entry.answer()
  if (endSignal.aborted) entry.end(200)
  else endSignal.addEventListener('abort', () => entry.end(200))
}
