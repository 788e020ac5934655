// Stores work on switchboards for this tab, so that a reload loses nothing: a draft of the unsaved changes, and for two
// minutes the version that was saved last, because the service may still return the one before it.
import { getDefaultStore } from 'jotai'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { SessionStorageKey } from '@/core/storage/storage-keys'
import {
  parseStoredListOf,
  parseStoredNumber,
  parseStoredObject,
  parseStoredString,
  type StoredValueParser,
} from '@/core/storage/stored-value-parsers'
import type { FlowData } from '../flow/flow'
import { parseSwitchboardData } from '../flow/read-switchboard'
import { createRoutingDocument } from '../flow/write-routing'

interface KeptFlow {
  flow: FlowData
  savedAt: number
  /** The date of the stored version that a draft is based on, or that was created by saving. */
  updatedAt: string
}

interface Entry {
  switchboardId: number
  userId: string
  /** In the format of the service, which later versions of the editor can read too. */
  document: unknown
  savedAt: number
  updatedAt: string
}

const asEntry = parseStoredObject<Entry>({
  switchboardId: parseStoredNumber,
  userId: parseStoredString,
  document: stored => stored,
  savedAt: parseStoredNumber,
  updatedAt: parseStoredString,
})

const SNAPSHOT_MS = 120_000

/** The drafts of unsaved changes, one for each switchboard. */
export const switchboardDraftStore = {
  read: (switchboardId: number): KeptFlow | undefined => toKeptFlow(findDraft(switchboardId)),
  write: (switchboardId: number, kept: KeptFlow): void => {
    const others = readDrafts().filter(draft => draft.switchboardId !== switchboardId)
    writeSession(SessionStorageKey.SwitchboardDrafts, [...others, toEntry(switchboardId, kept)])
  },
  clear: (switchboardId: number): void => {
    writeSession(
      SessionStorageKey.SwitchboardDrafts,
      readDrafts().filter(draft => draft.switchboardId !== switchboardId),
    )
  },
}

/** The version that this tab saved last. */
export const savedSnapshotStore = {
  /** Returns `undefined` if the version is older than two minutes, or the service has a later one. */
  read: (switchboardId: number, serverUpdatedAt: string): KeptFlow | undefined => {
    const entry = readSession(SessionStorageKey.SwitchboardSnapshot, asEntry)
    const isValid =
      entry?.switchboardId === switchboardId &&
      entry.userId === getUserId() &&
      Date.now() - entry.savedAt <= SNAPSHOT_MS &&
      !isLaterDate(serverUpdatedAt, entry.updatedAt)
    if (isValid) return toKeptFlow(entry)
    sessionStorage.removeItem(SessionStorageKey.SwitchboardSnapshot)
    return undefined
  },
  write: (switchboardId: number, kept: KeptFlow): void =>
    writeSession(SessionStorageKey.SwitchboardSnapshot, toEntry(switchboardId, kept)),
  clear: (switchboardId: number): void => {
    const entry = readSession(SessionStorageKey.SwitchboardSnapshot, asEntry)
    if (entry?.switchboardId === switchboardId)
      sessionStorage.removeItem(SessionStorageKey.SwitchboardSnapshot)
  },
}

/** Returns whether `one` is later than `other`. Returns `false` if one of them is not a date. */
export function isLaterDate(one: string, other: string): boolean {
  return Date.parse(one) > Date.parse(other)
}

function getUserId(): string {
  return String(getDefaultStore().get(userSessionDataAtom).sessionUser?.id)
}

function toEntry(switchboardId: number, { flow, savedAt, updatedAt }: KeptFlow): Entry {
  let number = 1_000_000_000_000
  const document = createRoutingDocument(flow, [], () => number++)
  return { switchboardId, userId: getUserId(), document, savedAt, updatedAt }
}

function toKeptFlow(entry: Entry | undefined): KeptFlow | undefined {
  const stored = entry && parseSwitchboardData(entry.document)
  if (!stored || stored.isOldFormat) return undefined
  return { flow: stored.flow, savedAt: entry.savedAt, updatedAt: entry.updatedAt }
}

function readDrafts(): Entry[] {
  return readSession(SessionStorageKey.SwitchboardDrafts, parseStoredListOf(asEntry)) ?? []
}

function findDraft(switchboardId: number): Entry | undefined {
  return readDrafts().find(draft => draft.switchboardId === switchboardId && draft.userId === getUserId())
}

function readSession<Value>(key: string, shape: StoredValueParser<Value>): Value | undefined {
  try {
    return shape(JSON.parse(sessionStorage.getItem(key) ?? 'null'))
  } catch (error) {
    console.warn(`Cannot read "${key}" from session storage:`, error)
    return undefined
  }
}

function writeSession(key: string, value: unknown): void {
  try {
    sessionStorage.setItem(key, JSON.stringify(value))
  } catch (error) {
    console.warn(`Cannot write "${key}" to session storage:`, error)
  }
}
