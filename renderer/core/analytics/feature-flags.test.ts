/*
 * Runs the flag store against a fake client whose flags are a plain, mutable object. A change to
 * that object stays invisible until `emitFlags` runs the callback that the store has registered.
 * The store is module state shared by the tests, so each test installs its own source, which is
 * removed afterwards.
 */
import { act, renderHook } from '@testing-library/react'
import { afterEach, expect, it } from 'vitest'
import { FeatureFlag, getFeatureFlagState, setFeatureFlagSource, useFeatureFlag } from './feature-flags'

const { Announcements } = FeatureFlag

afterEach(() => setFeatureFlagSource(undefined))

/** Mocks the analytics client. `flags` contains the payload of each enabled flag. */
function createSource(flags: Record<string, unknown>) {
  // Replaced as soon as `setFeatureFlagSource` subscribes below.
  let emitFlags = (_context?: { errorsLoading: boolean }) => {}
  setFeatureFlagSource({
    onFeatureFlags: callback => {
      emitFlags = context => callback([], {}, context)
      return () => {}
    },
    getFeatureFlagResult: flag =>
      flag in flags ? { enabled: flags[flag] !== false, payload: flags[flag] } : undefined,
    reloadFeatureFlags: () => {},
  })
  return { flags, emitFlags: (context?: { errorsLoading: boolean }) => act(() => emitFlags(context)) }
}

it('treats all flags as disabled until they are loaded, and updates them after each change', () => {
  const source = createSource({ [Announcements]: { text: 'Hello' } })
  const { result } = renderHook(() => useFeatureFlag(Announcements))
  expect(result.current).toEqual({ isReady: false, isEnabled: false })
  source.emitFlags()
  expect(result.current).toEqual({ isReady: true, isEnabled: true, payload: { text: 'Hello' } })
  expect(getFeatureFlagState(FeatureFlag.OrphanedCallCleanup)).toEqual({ isReady: true, isEnabled: false })
  source.flags[Announcements] = false
  source.emitFlags()
  expect(result.current).toEqual({ isReady: true, isEnabled: false })
})

it('keeps the same state object if a flag is unchanged or reloading fails', () => {
  const source = createSource({ [Announcements]: { text: 'Hello' } })
  source.emitFlags()
  const previousState = getFeatureFlagState(Announcements)
  // A new object with equal content. The store compares states as JSON, so it must hand back the
  // previous object.
  source.flags[Announcements] = { text: 'Hello' }
  source.emitFlags()
  expect(getFeatureFlagState(Announcements)).toBe(previousState)
  source.flags[Announcements] = false
  // The source already has the flag off, so the state survives only because the store skips
  // reading after a failed load.
  source.emitFlags({ errorsLoading: true })
  expect(getFeatureFlagState(Announcements)).toBe(previousState)
})
