import { renderHook } from '@testing-library/react'
import { expect, it } from 'vitest'
import { FeatureFlag, useFeatureFlag } from './feature-flags'

it('keeps everything off until the flags are loaded', () => {
  const { result } = renderHook(() => useFeatureFlag(FeatureFlag.OrphanedCallCleanup))
  expect(result.current).toEqual({ isReady: false, isEnabled: false })
})
