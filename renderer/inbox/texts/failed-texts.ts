// Texts that could not be sent are stored on this machine with their files, so that they survive a reload.
import {
  deleteIndexedDbRecord,
  loadIndexedDbRecords,
  RecordDatabaseName,
  storeIndexedDbRecord,
} from '@/core/storage/indexed-db-records'
import {
  createStoredListParser,
  createStoredObjectParser,
  parseStoredNumber,
  parseStoredString,
  type StoredValueParser,
} from '@/core/storage/stored-value-parsers'

/** A text message to send. It is stored if sending fails. `UnsentText` adds its status. */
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

const parseFile: StoredValueParser<File> = stored => (stored instanceof File ? stored : undefined)
const parseOutgoingText = createStoredObjectParser<OutgoingText>(
  {
    uuid: parseStoredString,
    threadId: parseStoredNumber,
    body: parseStoredString,
    created_at: parseStoredString,
  },
  {
    file: parseFile,
    previousMessageId: parseStoredNumber,
    otherMessageIds: createStoredListParser(parseStoredNumber),
  },
)

const CHANNEL = 'dropped-texts'

export function storeFailedText(text: OutgoingText): void {
  storeIndexedDbRecord(RecordDatabaseName.RejectedTexts, text.uuid, text).catch(warn)
}

/** Deletes a stored text that was sent or discarded. Other tabs remove it too, so that it isn't sent twice. */
export async function deleteFailedText(uuid: string): Promise<void> {
  const channel = new BroadcastChannel(CHANNEL)
  channel.postMessage(uuid)
  channel.close()
  await deleteIndexedDbRecord(RecordDatabaseName.RejectedTexts, uuid).catch(warn)
}

/** Returns the stored texts of all threads. */
export async function loadFailedTexts(): Promise<OutgoingText[]> {
  const records = await loadIndexedDbRecords(RecordDatabaseName.RejectedTexts).catch(warn)
  return (records ?? []).flatMap(record => parseOutgoingText(record) ?? [])
}

/** Reports texts that another tab has deleted. Returns the function that unsubscribes. */
export function watchFailedTextsDeletedInOtherTabs(onDelete: (uuid: string) => void): () => void {
  const channel = new BroadcastChannel(CHANNEL)
  channel.onmessage = ({ data }: MessageEvent<string>) => onDelete(data)
  return () => channel.close()
}

/** Only logs the error, since the page still shows the text. */
function warn(error: unknown): undefined {
  console.warn('Rejected texts could not be stored:', error)
}
