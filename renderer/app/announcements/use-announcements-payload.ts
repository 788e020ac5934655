/*
 * Reads the announcements flag, parses its payload and reports the problems in it from an effect.
 * Separately, a timer and page events request new flags once the current ones are old; a changed
 * payload then takes the same path through parsing and reporting.
 */
import { useEffect, useMemo } from 'react'
import { FeatureFlag, reloadFeatureFlags, useFeatureFlag } from '@/core/analytics/feature-flags'
import { type Announcement, parseAnnouncements } from './announcement-format'
import { reportAnnouncementIssues } from './announcement-issues'

const CHECK_INTERVAL_MS = 60_000
/** A little less than 30 minutes, so that every 30th check reloads the flags. */
const RELOAD_AGE_MS = 1_740_000

export function useAnnouncementsPayload(): { announcements: Announcement[]; hasValidPayload: boolean } {
  const { isReady, payload } = useFeatureFlag(FeatureFlag.Announcements)
  useRegularFlagReload(isReady)
  // Memoized to keep the identity of both arrays between renders. The effects that depend on them,
  // here and in useAnnouncements, would otherwise run after every render.
  const { announcements, issues } = useMemo(() => parseAnnouncements(payload), [payload])
  useEffect(() => reportAnnouncementIssues(issues), [issues])
  // Faulty entries leave the feed valid; a missing payload or a broken envelope doesn't. The
  // difference matters to useAnnouncements, which deletes records based on the list.
  const isPresent = payload !== undefined && payload !== null
  const hasValidPayload = isPresent && !issues.some(issue => issue.reason === 'invalid_envelope')
  return { announcements, hasValidPayload }
}

/** Reloads the flags regularly, so that announcements also reach users who leave the app open for days. */
function useRegularFlagReload(isReady: boolean): void {
  useEffect(() => {
    if (!isReady) return
    let loadedAt = Date.now()
    const check = () => {
      if (document.hidden || Date.now() - loadedAt < RELOAD_AGE_MS) return
      // Reset at the request, not at the answer, so `visibilitychange` and `focus` in quick
      // succession cause one reload.
      loadedAt = Date.now()
      reloadFeatureFlags()
    }
    const timer = setInterval(check, CHECK_INTERVAL_MS)
    window.addEventListener('focus', check)
    document.addEventListener('visibilitychange', check)
    return () => {
      clearInterval(timer)
      window.removeEventListener('focus', check)
      document.removeEventListener('visibilitychange', check)
    }
  }, [isReady])
}
