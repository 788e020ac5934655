// Texts that the service has refused wait on this machine, with their files: a reload must not lose them.
import { deleteRecord, loadRecords, StoredRecordKind, storeRecord } from '@/core/storage/stored-records'
import { asListOf, asNumber, asObject, asText, type Shape } from '@/core/storage/stored-shapes'

export interface OutgoingText {
  uuid: string
  threadId: number
  body: string
  file?: File | undefined
  created_at: string
  /** The newest message of the thread before the first attempt to send the text. */
  previousMessageId?: number | undefined
  /** Later messages of the thread that were sent as other texts. */
  otherMessageIds?: readonly number[] | undefined
}

const asFile: Shape<File> = stored => (stored instanceof File ? stored : undefined)
const asOutgoingText = asObject<OutgoingText>(
  { uuid: asText, threadId: asNumber, body: asText, created_at: asText },
  { file: asFile, previousMessageId: asNumber, otherMessageIds: asListOf(asNumber) },
)

const CHANNEL = 'dropped-texts'

export function keepRefusedText(text: OutgoingText): void {
  storeRecord(StoredRecordKind.RefusedTexts, text.uuid, text).catch(warn)
}

/** It has left, or is not to. Other tabs that show it let it go as well, or it would leave twice. */
export async function dropRefusedText(uuid: string): Promise<void> {
  const channel = new BroadcastChannel(CHANNEL)
  channel.postMessage(uuid)
  channel.close()
  await deleteRecord(StoredRecordKind.RefusedTexts, uuid).catch(warn)
}

export async function readRefusedTexts(): Promise<OutgoingText[]> {
  const kept = await loadRecords(StoredRecordKind.RefusedTexts).catch(warn)
  return (kept ?? []).flatMap(record => asOutgoingText(record) ?? [])
}

/** Tells what another tab has dropped. Returns how to stop. */
export function followDroppedTexts(onDropped: (uuid: string) => void): () => void {
  const channel = new BroadcastChannel(CHANNEL)
  channel.onmessage = ({ data }: MessageEvent<string>) => onDropped(data)
  return () => channel.close()
}

/** The text itself still stands on the page. */
function warn(error: unknown): undefined {
  console.warn('Refused texts cannot be kept:', error)
}
