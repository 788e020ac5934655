// What the PBX tells of its calls to whoever keeps their history.
import type { SeedExtension } from '../seed'
import type { Party } from './conversation'

/** An extension, or somebody outside. */
export interface CallEnd {
  number: string
  name: string
  extension?: SeedExtension | undefined
}

interface BegunCall {
  pbxId: number
  from: CallEnd
  to: CallEnd
}

interface HistoryEntry {
  answer: () => void
  /** With 200 after a talk, else with what the caller was told. */
  end: (status: number) => void
}

export type HistoryKeeper = (call: BegunCall) => HistoryEntry

/** The call lasts as long as the party that began it. */
export function followTalk(entry: HistoryEntry, { gone }: Party): void {
  entry.answer()
  if (gone.aborted) entry.end(200)
  else gone.addEventListener('abort', () => entry.end(200))
}
