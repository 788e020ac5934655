// Texts that the service doesn't accept soon are stored on this machine with their files, so that they survive a reload.
import { isReloadingAfterSignOut } from '@/core/session/reload-after-sign-out'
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
  parseStoredBoolean,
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
  /** The newest message of the thread before the first request to send the text. Undefined before that request. */
  previousMessageId?: number | undefined
  /**
   * When the last request to send the text started, in milliseconds since 1970. Undefined once it has failed, but not if
   * the page was closed before.
   */
  sendingSince?: number | undefined
  /** Whether the user has closed or followed the notice that the last attempt has failed. */
  isNoticeClosed?: boolean | undefined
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
    sendingSince: parseStoredNumber,
    isNoticeClosed: parseStoredBoolean,
    otherMessageIds: createStoredListParser(parseStoredNumber),
  },
)

/** What a tab reports to the others. */
type TabMessage =
  | { type: 'stored' }
  /** The text was sent or discarded, or is being sent again. */
  | { type: 'removed'; uuid: string }

/** Sends and receives, because this tab would get its own messages on a second channel. */
const channel = new BroadcastChannel('unsent-text-changes')
const sendToOtherTabs = (message: TabMessage) => channel.postMessage(message)

const DATABASE = RecordDatabaseName.UnsentTexts

/** How long a text may take to be sent before it is stored. */
const STORING_DELAY_MS = 2_000

/**
 * Texts by uuid that are only in memory, because they may be sent soon or because the browser can't store them, for
 * example if the disk is full. Other tabs don't list them, and the browser asks before the page closes.
 */
const unstoredTexts = new Map<string, { text: OutgoingText; stopProtection: () => void }>()

/**
 * Stores a new text if it isn't sent within two seconds. Most texts then never reach the disk, where the browser may keep
 * deleted records until long after a log-out.
 */
export function storeTextUnlessSentSoon(text: OutgoingText): void {
  unstoredTexts.set(text.uuid, { text, stopProtection: protectUnsavedWork() })
  setTimeout(() => void storeText(text.uuid), STORING_DELAY_MS)
}

/** Resolves once the new texts of this tab are sent or stored, or after three seconds if one can't be stored. */
export async function waitUntilTextsAreSentOrStored(): Promise<void> {
  for (let checks = 0; unstoredTexts.size > 0 && checks < 30; checks++) {
    await new Promise(resolve => setTimeout(resolve, 100))
  }
}

/** Stores a text that is only in memory. */
export async function storeText(uuid: string): Promise<void> {
  const text = unstoredTexts.get(uuid)?.text
  // The log-out has already deleted the stored texts.
  if (!text || isReloadingAfterSignOut()) return
  try {
    await storeIndexedDbRecord(DATABASE, uuid, text)
    removeFromMemory(uuid)
    sendToOtherTabs({ type: 'stored' })
  } catch (error) {
    warn(error)
  }
}

function removeFromMemory(uuid: string): void {
  unstoredTexts.get(uuid)?.stopProtection()
  unstoredTexts.delete(uuid)
}

/**
 * Removes a text from the lists of other tabs while this tab sends it again. Otherwise, the user could discard it there
 * although it is being sent. If it fails, the other tabs list it again.
 */
export function hideTextInOtherTabs(uuid: string): void {
  sendToOtherTabs({ type: 'removed', uuid })
  sendToOtherTabs({ type: 'stored' })
}

export function updateStoredText(uuid: string, changes: Partial<OutgoingText>): Promise<void> {
  return updateStoredTexts(text => (text.uuid === uuid ? { ...text, ...changes } : text))
}

/** Applies a change to the stored texts. `change` returns the same object for texts that stay as they are. */
async function updateStoredTexts(change: (text: OutgoingText) => OutgoingText): Promise<void> {
  for (const unstored of unstoredTexts.values()) unstored.text = change(unstored.text)
  await updateIndexedDbRecords(DATABASE, record => {
    const text = parseOutgoingText(record)
    const changed = text && change(text)
    return changed === text ? record : changed
  }).catch(warn)
}

/** Deletes a text that was sent or discarded, in all tabs. */
export async function deleteStoredText(uuid: string): Promise<void> {
  removeFromMemory(uuid)
  sendToOtherTabs({ type: 'removed', uuid })
  await deleteIndexedDbRecord(DATABASE, uuid).catch(warn)
}

/**
 * Stores the id of a message in all other texts of its thread, so that none of them counts as sent because of this
 * message. Users may send the same text twice. `uuid` is the stored text that has resulted in the message, if any.
 */
export async function excludeMessage(threadId: number, messageId: number, uuid?: string): Promise<void> {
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
  const unstored = unstoredTexts.get(text.uuid)
  if (unstored) return unstored.text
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

/** Reports texts that another tab has stored, deleted or hidden. Returns the function that unsubscribes. */
export function watchStoredTextsInOtherTabs(
  onStore: () => void,
  onRemove: (uuid: string) => void,
): () => void {
  channel.onmessage = ({ data }: MessageEvent<TabMessage>) => {
    if (data.type === 'stored') onStore()
    else onRemove(data.uuid)
  }
  return () => {
    channel.onmessage = null
  }
}

/** Only logs the error, since the page still shows the text. */
function warn(error: unknown): void {
  console.warn('Unsent texts could not be stored:', error)
}
