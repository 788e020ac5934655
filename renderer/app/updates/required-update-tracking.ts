// Tracks how many users had to update, and how many of them did. An update is noticed when another version starts.
import { useEffect, useRef } from 'react'
import { DesktopUpdateAnalyticsEvent } from '@/core/analytics/desktop-update-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { readLocalStorageValue, writeLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredObjectParser, parseStoredString } from '@/core/storage/stored-value-parsers'
import type { UpdateRequirement } from '../../../bridge/updates'

interface RequiredUpdateShownRecord {
  /** The version that showed the screen. */
  fromVersion: string
  minimumVersion: string | null
}

const parseRecord = createStoredObjectParser<RequiredUpdateShownRecord>(
  { fromVersion: parseStoredString },
  { minimumVersion: parseStoredString },
)

export function useRequiredUpdateTracking(requirement: UpdateRequirement | null, isShown: boolean): void {
  const wasShown = useRef(false)
  useEffect(() => {
    if (!isShown || !requirement || wasShown.current) return
    wasShown.current = true
    const { currentVersion, minimumVersion } = requirement
    writeLocalStorageValue(StorageKey.RequiredUpdateShown, { fromVersion: currentVersion, minimumVersion })
    telemetry.track(AnalyticsNamespace.DESKTOP, DesktopUpdateAnalyticsEvent.UpdateRequiredShown, {
      current_version: currentVersion,
      minimum_version: minimumVersion,
    })
  }, [isShown, requirement])
  useEffect(() => {
    if (!requirement?.currentVersion || requirement.level === 'required') return
    const { currentVersion } = requirement
    const record = readLocalStorageValue(StorageKey.RequiredUpdateShown, null, parseRecord)
    if (!record || record.fromVersion === currentVersion) return
    localStorage.removeItem(StorageKey.RequiredUpdateShown)
    telemetry.track(AnalyticsNamespace.DESKTOP, DesktopUpdateAnalyticsEvent.UpdateRequiredCompleted, {
      previous_version: record.fromVersion,
      current_version: currentVersion,
      minimum_version: record.minimumVersion ?? null,
    })
  }, [requirement])
}
