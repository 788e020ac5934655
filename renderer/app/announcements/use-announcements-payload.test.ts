/*
 * Runs the hook on a fake flag source, with `publish` playing the arrival of new flags. One test
 * follows a feed through parsing, reporting and a failed load; the other moves a fake clock to see
 * when the flags are requested again. The source and the clock are set up before a test and put
 * back after it.
 */
import { act, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { setFeatureFlagSource } from '@/core/analytics/feature-flags'
import * as crashReports from '@/core/logging/crash-reports'
import { useAnnouncementsPayload } from './use-announcements-payload'

const capture = vi.spyOn(crashReports, 'captureException').mockImplementation(() => {})
const reloadFeatureFlags = vi.fn()
/**
 * Assigned when something subscribes through onFeatureFlags, so the hook has to be rendered first.
 */
let publish: (payload: unknown, context?: { errorsLoading: boolean }) => void

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  let payload: unknown
  setFeatureFlagSource({
    onFeatureFlags: callback => {
      publish = (next, context) => {
        // Stored before the callback runs, so a read of the flag in response to it gets the new
        // payload.
        payload = next
        act(() => callback([], {}, context))
      }
      return () => {}
    },
    getFeatureFlagResult: () => ({ enabled: true, payload }),
    reloadFeatureFlags,
  })
})
afterEach(() => {
  setFeatureFlagSource(undefined)
  vi.useRealTimers()
})

const ITEM = { id: 'a', version: 1, severity: 'info', title: { en: 'Hello' } }

it('reports each issue of the feed once, and keeps the last valid feed if loading fails', () => {
  const { result } = renderHook(useAnnouncementsPayload)
  expect(result.current).toEqual({ announcements: [], hasValidPayload: false })
  // Version 0 isn't positive, so entry `b` fails while `a` stays valid.
  const faulty = { announcements: [ITEM, { ...ITEM, id: 'b', version: 0 }] }
  publish(faulty)
  // A failed load brings no payload, and the feed from before must survive it.
  publish(null, { errorsLoading: true })
  expect(result.current).toMatchObject({ announcements: [{ id: 'a' }], hasValidPayload: true })
  // Broken JSON that did load is different: it replaces the feed and empties the list.
  publish('{')
  expect(result.current).toEqual({ announcements: [], hasValidPayload: false })
  // The issue of `b` has the same hash as before, so there is no third report.
  publish(faulty)
  expect(capture.mock.calls.map(([error, details]) => [String(error), details?.tags])).toEqual([
    [
      'Error: Announcement payload: invalid_entry',
      { announcement_issue: 'invalid_entry', announcement_id: 'b' },
    ],
    ['Error: Announcement payload: invalid_envelope', { announcement_issue: 'invalid_envelope' }],
  ])
  expect(JSON.parse(localStorage.getItem('announcementIssues') ?? '')).toHaveLength(2)
})

it('reloads the flags when they are 29 minutes old and the page is visible', () => {
  renderHook(useAnnouncementsPayload)
  // No timer runs until the flags are ready, so even an hour causes no reload.
  vi.advanceTimersByTime(60 * 60_000)
  expect(reloadFeatureFlags).not.toHaveBeenCalled()
  publish(null)
  // At 28 minutes the flags are one minute too young, for the timer as well as for the focus
  // event.
  vi.advanceTimersByTime(28 * 60_000)
  window.dispatchEvent(new Event('focus'))
  expect(reloadFeatureFlags).not.toHaveBeenCalled()
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  // The flags are now 38 minutes old, and only the hidden page holds the reload back.
  vi.advanceTimersByTime(10 * 60_000)
  expect(reloadFeatureFlags).not.toHaveBeenCalled()
  hidden.mockRestore()
  document.dispatchEvent(new Event('visibilitychange'))
  // The event before this one has already reloaded and reset the age, so this one must not reload
  // again.
  window.dispatchEvent(new Event('focus'))
  expect(reloadFeatureFlags).toHaveBeenCalledOnce()
})
