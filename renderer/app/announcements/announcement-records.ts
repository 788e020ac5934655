// Stores which announcements each user of this browser has seen, dismissed or collapsed.
import { getDefaultStore } from 'jotai'
import { SharedAnalyticsEvent } from '@/core/analytics/shared-events'
import { AnalyticsNamespace, AnalyticsTracker } from '@/core/analytics/tracker'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import {
  createStoredEnumParser,
  createStoredListParser,
  createStoredObjectParser,
  createStoredRecordParser,
  parseStoredBoolean,
} from '@/core/storage/stored-value-parsers'
import type { Announcement } from './announcement-format'

export interface AnnouncementView extends Pick<Announcement, 'id' | 'version' | 'severity' | 'dismissMode'> {
  /** Identifies this version of the announcement for this user. */
  key: string
  title: string
  /** Markdown. */
  body: string | undefined
  cta: { label: string; url: string } | undefined
  isCollapsed: boolean
}

export type AnnouncementEvent = 'shown' | 'dismissed' | 'cta_clicked'

interface AnnouncementUserState {
  dismissed?: boolean
  collapsed?: boolean
  /** Events that were sent to analytics. */
  tracked?: AnnouncementEvent[]
}

type Records = Partial<Record<string, AnnouncementUserState>>

const EVENTS = {
  shown: SharedAnalyticsEvent.AnnouncementShown,
  dismissed: SharedAnalyticsEvent.AnnouncementDismissed,
  cta_clicked: SharedAnalyticsEvent.AnnouncementCtaClicked,
}

/**
 * The default store lets the plain functions below use the atom outside React. Components read the
 * same values unless a Provider gives them another store.
 */
const store = getDefaultStore()
const tracker = new AnalyticsTracker(AnalyticsNamespace.SHARED)
/** Events that this page has sent, in case storing them fails. */
const sentEvents = new Set<string>()

export const announcementRecordsAtom = createStoredAtom<Records>(
  StorageKey.Announcements,
  {},
  createStoredRecordParser(
    createStoredObjectParser<AnnouncementUserState>(
      {},
      {
        dismissed: parseStoredBoolean,
        collapsed: parseStoredBoolean,
        tracked: createStoredListParser(
          createStoredEnumParser<AnnouncementEvent>('shown', 'dismissed', 'cta_clicked'),
        ),
      },
    ),
  ),
)

/**
 * User 7, id `a` and version 2 give `7:a@2`. Raising the version therefore starts a fresh record:
 * the announcement shows again after a dismissal, and its events are sent again. The format of ids
 * excludes `:` and `@`, so the parts after the user can't run together.
 */
export function getAnnouncementRecordKey(userId: string | number, { id, version }: Announcement): string {
  return `${userId}:${id}@${version}`
}

/** Sends an event to analytics, once per user and version of the announcement. */
export function trackOnce({ key, id, version, severity }: AnnouncementView, event: AnnouncementEvent): void {
  const trackedEvents = store.get(announcementRecordsAtom)[key]?.tracked ?? []
  if (trackedEvents.includes(event) || sentEvents.has(`${key} ${event}`)) return
  // Marked before sending, so a repeated call stops at the check above even if the record can't be
  // stored.
  sentEvents.add(`${key} ${event}`)
  tracker.track(EVENTS[event], { announcement_id: id, announcement_version: version, severity })
  // updateRecord replaces the whole `tracked` list, so the earlier events have to be included: a
  // click after `shown` stores both.
  updateRecord(key, { tracked: [...trackedEvents, event] })
}

/**
 * Does nothing in the other modes, so a critical announcement, for which the format forbids
 * `dismiss`, can't be hidden this way. The view disappears when useAnnouncements reads the changed
 * record.
 */
export function dismiss(view: AnnouncementView): void {
  if (view.dismissMode !== 'dismiss') return
  trackOnce(view, 'dismissed')
  updateRecord(view.key, { dismissed: true })
}

export function setCollapsed({ key, dismissMode }: AnnouncementView, collapsed: boolean): void {
  if (dismissMode === 'collapse') updateRecord(key, { collapsed })
}

/** Removes this user's records of announcements that are no longer in the feed. */
export function pruneAnnouncementRecords(userId: string | number, announcements: Announcement[]): void {
  const current = new Set(announcements.map(announcement => getAnnouncementRecordKey(userId, announcement)))
  // The colon is part of the prefix, as user 1 would otherwise match the keys of user 12. Earlier
  // versions are obsolete, too: once the feed has `a` in version 2, `7:a@1` is removed.
  const isObsolete = (key: string) => key.startsWith(`${userId}:`) && !current.has(key)
  // Filtering creates a new object, so the atom is left alone when there is nothing to remove.
  // This spares a write and a render of the components that read it.
  if (!Object.keys(store.get(announcementRecordsAtom)).some(isObsolete)) return
  store.set(announcementRecordsAtom, records =>
    Object.fromEntries(Object.entries(records).filter(([key]) => !isObsolete(key))),
  )
}

/**
 * Merges one record field by field: when dismiss sets `dismissed`, the `tracked` list that
 * trackOnce has just stored is kept. A key without a record starts with the given fields only.
 */
function updateRecord(key: string, state: AnnouncementUserState): void {
  store.set(announcementRecordsAtom, records => ({ ...records, [key]: { ...records[key], ...state } }))
}
