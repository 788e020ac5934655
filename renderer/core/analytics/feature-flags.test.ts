import { act, renderHook } from '@testing-library/react'
import { afterEach, expect, it } from 'vitest'
import { FeatureFlag, readFeatureFlag, setFlagSource, useFeatureFlag } from './feature-flags'

const { Announcements } = FeatureFlag

afterEach(() => setFlagSource(undefined))

/** A client whose flags are these, each with what it carries. */
function createSource(flags: Record<string, unknown>) {
  let announce = (_context?: { errorsLoading: boolean }) => {}
  setFlagSource({
    onFeatureFlags: callback => {
      announce = context => callback([], {}, context)
      return () => {}
    },
    getFeatureFlagResult: flag =>
      flag in flags ? { enabled: flags[flag] !== false, payload: flags[flag] } : undefined,
    reloadFeatureFlags: () => {},
  })
  return { flags, announce: (context?: { errorsLoading: boolean }) => act(() => announce(context)) }
}

it('keeps everything off until the flags are loaded, and then follows them', () => {
  const source = createSource({ [Announcements]: { text: 'Hello' } })
  const { result } = renderHook(() => useFeatureFlag(Announcements))
  expect(result.current).toEqual({ isReady: false, isEnabled: false })
  source.announce()
  expect(result.current).toEqual({ isReady: true, isEnabled: true, payload: { text: 'Hello' } })
  expect(readFeatureFlag(FeatureFlag.OrphanedCallCleanup)).toEqual({ isReady: true, isEnabled: false })
  source.flags[Announcements] = false
  source.announce()
  expect(result.current).toEqual({ isReady: true, isEnabled: false })
})

it('keeps what it knows while it says the same, or when the service cannot be asked', () => {
  const source = createSource({ [Announcements]: { text: 'Hello' } })
  source.announce()
  const known = readFeatureFlag(Announcements)
  source.flags[Announcements] = { text: 'Hello' }
  source.announce()
  expect(readFeatureFlag(Announcements)).toBe(known)
  source.flags[Announcements] = false
  source.announce({ errorsLoading: true })
  expect(readFeatureFlag(Announcements)).toBe(known)
})
