// Texts are stored on this machine with their files until the service has accepted them, so that they survive a reload.
import { protectUnsavedWork } from '@/core/session/unsaved-work'
import {
  deleteIndexedDbRecord,
  loadIndexedDbRecords,
  RecordDatabaseName,
  storeIndexedDbRecord,
  updateIndexedDbRecords,
} from '@/core/storage/indexed-db-records'
import {
  createStoredListParser,
  createStoredObjectParser,
  parseStoredNumber,
  parseStoredString,
  type StoredValueParser,
} from '@/core/storage/stored-value-parsers'

/** A text message to send. */
export interface OutgoingText {
  uuid: string
  /** Undefined if an earlier version of the app has stored the text. */
  pbxId?: number | undefined
  threadId: number
  /** Undefined if an earlier version of the app has stored the text. */
  contactName?: string | undefined
  body: string
  file?: File | undefined
  created_at: string
  /** The newest message of the thread before the first attempt to send the text. Undefined before that attempt. */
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
    pbxId: parseStoredNumber,
    contactName: parseStoredString,
    file: parseFile,
    previousMessageId: parseStoredNumber,
    otherMessageIds: createStoredListParser(parseStoredNumber),
  },
)

/** Tells other tabs that a text was stored or removed from the list, or that a message has resulted from one. */
type TabMessage =
  | { type: 'stored' }
  /** The text was sent or discarded, or is being sent again. */
  | { type: 'removed'; uuid: string }
  | { type: 'sent'; threadId: number; messageId: number }

/** Sends and receives, because this tab would get its own messages on a second channel. */
const channel = new BroadcastChannel('unsent-text-changes')
const sendToOtherTabs = (message: TabMessage) => channel.postMessage(message)

const DATABASE = RecordDatabaseName.RejectedTexts

/** Texts by uuid that the browser can't store, for example because the disk is full. Other tabs don't list them. */
const unstorableTexts = new Map<string, OutgoingText>()
/** Functions by uuid of an unstorable text. Each ends the browser's question before the page closes. */
const protections = new Map<string, () => void>()

export async function storeText(text: OutgoingText): Promise<void> {
  try {
    await storeIndexedDbRecord(DATABASE, text.uuid, text)
    sendToOtherTabs({ type: 'stored' })
  } catch (error) {
    unstorableTexts.set(text.uuid, text)
    protections.set(text.uuid, protectUnsavedWork())
    warn(error)
  }
}

/**
 * Removes a text from the lists of other tabs while this tab sends it again. Otherwise, the user could discard it there
 * although it is being sent. If it fails, the other tabs list it again.
 */
export function hideTextInOtherTabs(uuid: string): void {
  sendToOtherTabs({ type: 'removed', uuid })
  sendToOtherTabs({ type: 'stored' })
}

/** Applies a change to the stored texts. `change` returns the same object for texts that stay as they are. */
export async function updateStoredTexts(change: (text: OutgoingText) => OutgoingText): Promise<void> {
  for (const [uuid, text] of unstorableTexts) unstorableTexts.set(uuid, change(text))
  await updateIndexedDbRecords(DATABASE, record => {
    const text = parseOutgoingText(record)
    const changed = text && change(text)
    return changed === text ? record : changed
  }).catch(warn)
}

/** Deletes a text that was sent or discarded, in all tabs. */
export async function deleteStoredText(uuid: string): Promise<void> {
  unstorableTexts.delete(uuid)
  protections.get(uuid)?.()
  protections.delete(uuid)
  sendToOtherTabs({ type: 'removed', uuid })
  await deleteIndexedDbRecord(DATABASE, uuid).catch(warn)
}

/**
 * Stores the id of a message in all other texts of its thread, so that none of them counts as sent because of this
 * message. Users may send the same text twice. `uuid` is the stored text that has resulted in the message, if any.
 */
export async function excludeMessage(threadId: number, messageId: number, uuid?: string): Promise<void> {
  sendToOtherTabs({ type: 'sent', threadId, messageId })
  await updateStoredTexts(text =>
    text.threadId === threadId && text.uuid !== uuid
      ? { ...text, otherMessageIds: [...(text.otherMessageIds ?? []), messageId] }
      : text,
  )
}

/** Returns the stored texts of all threads. */
export function loadStoredTexts(): Promise<OutgoingText[]> {
  return readTexts().catch(error => {
    warn(error)
    return []
  })
}

/** Returns the latest version of a text, or undefined if another tab has sent or discarded it. */
export async function reloadStoredText(text: OutgoingText): Promise<OutgoingText | undefined> {
  const unstorableText = unstorableTexts.get(text.uuid)
  if (unstorableText) return unstorableText
  try {
    return (await readTexts()).find(({ uuid }) => uuid === text.uuid)
  } catch (error) {
    warn(error)
    return text
  }
}

async function readTexts(): Promise<OutgoingText[]> {
  const records = await loadIndexedDbRecords(DATABASE)
  return records.flatMap(record => parseOutgoingText(record) ?? [])
}

/** The latest message that other tabs have sent in each thread. The cached messages may lack it for a moment. */
const messageIdsOfOtherTabs = new Map<number, number>()

export function getLatestMessageIdOfOtherTabs(threadId: number): number {
  return messageIdsOfOtherTabs.get(threadId) ?? 0
}

/** Reports texts that another tab has stored, deleted or hidden. Returns the function that unsubscribes. */
export function watchStoredTextsInOtherTabs(
  onStore: () => void,
  onRemove: (uuid: string) => void,
): () => void {
  channel.onmessage = ({ data }: MessageEvent<TabMessage>) => {
    if (data.type === 'stored') onStore()
    else if (data.type === 'removed') onRemove(data.uuid)
    else messageIdsOfOtherTabs.set(data.threadId, data.messageId)
  }
  return () => {
    channel.onmessage = null
  }
}

/** Only logs the error, since the page still shows the text. */
function warn(error: unknown): void {
  console.warn('Unsent texts could not be stored:', error)
}
