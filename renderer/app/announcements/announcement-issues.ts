import { captureException } from '@/core/logging/crash-reports'
import { readLocalStorageValue, writeLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredListParser, parseStoredString } from '@/core/storage/stored-value-parsers'
import type { AnnouncementIssue } from './announcement-format'

const MAX_STORED_HASHES = 50

/** Hashes of the issues that this page has reported, in case storing them fails. */
const reportedHashes = new Set<string>()

/** Sends each issue of the feed to the crash reporting service, once per browser. */
export function reportAnnouncementIssues(issues: AnnouncementIssue[]): void {
  if (issues.length === 0) return
  const storedHashes = readLocalStorageValue(
    StorageKey.AnnouncementIssues,
    [],
    createStoredListParser(parseStoredString),
  )
  const newIssues = new Map(issues.map(issue => [hash(JSON.stringify(issue)), issue]))
  for (const key of [...storedHashes, ...reportedHashes]) newIssues.delete(key)
  for (const [key, issue] of newIssues) {
    reportedHashes.add(key)
    report(issue)
  }
  if (newIssues.size > 0) {
    writeLocalStorageValue(
      StorageKey.AnnouncementIssues,
      [...storedHashes, ...newIssues.keys()].slice(-MAX_STORED_HASHES),
    )
  }
}

function report({ index, id, reason, problems }: AnnouncementIssue): void {
  captureException(new Error(`Announcement payload: ${reason}`), {
    level: 'warning',
    tags: { announcement_issue: reason, ...(id !== undefined && { announcement_id: id }) },
    extra: { index, problems },
    fingerprint: ['announcement-payload', reason, id ?? ''],
  })
}

/** Returns a short hash (32-bit djb2), which is stored to report each issue only once. */
function hash(text: string): string {
  let value = 5381
  for (let index = 0; index < text.length; index++)
    value = (Math.imul(value, 33) + text.charCodeAt(index)) | 0
  return (value >>> 0).toString(36)
}
