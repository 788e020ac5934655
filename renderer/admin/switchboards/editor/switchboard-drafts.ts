// Stores work on switchboards for this tab, so that a reload loses nothing: a draft of the unsaved changes, and for two
// minutes the version that was saved last, because the service may still return the one before it.
import { getDefaultStore } from 'jotai'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { SessionStorageKey } from '@/core/storage/storage-keys'
import {
  createStoredListParser,
  createStoredObjectParser,
  parseStoredNumber,
  parseStoredString,
  type StoredValueParser,
} from '@/core/storage/stored-value-parsers'
import type { FlowData } from '../flow/flow'
import { parseSwitchboardData } from '../flow/read-switchboard'
import { createUncheckedRouting } from '../flow/write-routing'

interface StoredFlow {
  flow: FlowData
  savedAt: number
  /** The date of the stored version that a draft is based on, or that was created by saving. */
  updatedAt: string
}

interface StoredEntry {
  switchboardId: number
  userId: string
  /** In the format of the service, which later versions of the editor can read too. */
  document: unknown
  savedAt: number
  updatedAt: string
}

const parseEntry = createStoredObjectParser<StoredEntry>({
  switchboardId: parseStoredNumber,
  userId: parseStoredString,
  document: stored => stored,
  savedAt: parseStoredNumber,
  updatedAt: parseStoredString,
})

const SNAPSHOT_LIFETIME_MS = 120_000

/** The drafts of unsaved changes, one for each switchboard. */
export const switchboardDraftStore = {
  read: (switchboardId: number): StoredFlow | undefined => toStoredFlow(findDraft(switchboardId)),
  write: (switchboardId: number, storedFlow: StoredFlow): void => {
    const others = loadDrafts().filter(draft => draft.switchboardId !== switchboardId)
    storeInSession(SessionStorageKey.SwitchboardDrafts, [...others, toEntry(switchboardId, storedFlow)])
  },
  clear: (switchboardId: number): void => {
    storeInSession(
      SessionStorageKey.SwitchboardDrafts,
      loadDrafts().filter(draft => draft.switchboardId !== switchboardId),
    )
  },
}

/**
 * The version that this tab saved last. For two minutes, a reload shows it, because the service may still return the
 * previous one.
 */
export const savedSnapshotStore = {
  /** Returns `undefined` unless this tab saved it in the last two minutes and the service has no later version. */
  read: (switchboardId: number, serverUpdatedAt: string): StoredFlow | undefined => {
    const entry = loadFromSession(SessionStorageKey.SwitchboardSnapshot, parseEntry)
    const isValid =
      entry?.switchboardId === switchboardId &&
      entry.userId === getUserId() &&
      Date.now() - entry.savedAt <= SNAPSHOT_LIFETIME_MS &&
      !isLaterDate(serverUpdatedAt, entry.updatedAt)
    if (isValid) return toStoredFlow(entry)
    sessionStorage.removeItem(SessionStorageKey.SwitchboardSnapshot)
    return undefined
  },
  write: (switchboardId: number, storedFlow: StoredFlow): void =>
    storeInSession(SessionStorageKey.SwitchboardSnapshot, toEntry(switchboardId, storedFlow)),
  clear: (switchboardId: number): void => {
    const entry = loadFromSession(SessionStorageKey.SwitchboardSnapshot, parseEntry)
    if (entry?.switchboardId === switchboardId)
      sessionStorage.removeItem(SessionStorageKey.SwitchboardSnapshot)
  },
}

/** Returns whether `date` is later than `otherDate`. Returns `false` if one of them is not a date. */
export function isLaterDate(date: string, otherDate: string): boolean {
  return Date.parse(date) > Date.parse(otherDate)
}

function getUserId(): string {
  return String(getDefaultStore().get(userSessionDataAtom).sessionUser?.id)
}

function toEntry(switchboardId: number, { flow, savedAt, updatedAt }: StoredFlow): StoredEntry {
  let number = 1_000_000_000_000
  const document = createUncheckedRouting(flow, [], () => number++)
  return { switchboardId, userId: getUserId(), document, savedAt, updatedAt }
}

function toStoredFlow(entry: StoredEntry | undefined): StoredFlow | undefined {
  const stored = entry && parseSwitchboardData(entry.document)
  if (!stored || stored.isOldFormat) return undefined
  return { flow: stored.flow, savedAt: entry.savedAt, updatedAt: entry.updatedAt }
}

function loadDrafts(): StoredEntry[] {
  return loadFromSession(SessionStorageKey.SwitchboardDrafts, createStoredListParser(parseEntry)) ?? []
}

function findDraft(switchboardId: number): StoredEntry | undefined {
  return loadDrafts().find(draft => draft.switchboardId === switchboardId && draft.userId === getUserId())
}

function loadFromSession<Value>(key: string, parse: StoredValueParser<Value>): Value | undefined {
  try {
    return parse(JSON.parse(sessionStorage.getItem(key) ?? 'null'))
  } catch (error) {
    console.warn(`Cannot read "${key}" from session storage:`, error)
    return undefined
  }
}

function storeInSession(key: string, value: unknown): void {
  try {
    sessionStorage.setItem(key, JSON.stringify(value))
  } catch (error) {
    console.warn(`Cannot write "${key}" to session storage:`, error)
  }
}
