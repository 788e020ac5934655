import { act, renderHook } from '@testing-library/react'
import { expect, it } from 'vitest'
import { usePopupTab } from './shown-tab'

it('switches to the tab with new entries, preferring calls', () => {
  let waiting = { callUuids: [] as string[], textCount: 0, hasTexting: true }
  const { result, rerender } = renderHook(() => usePopupTab(waiting))
  const follow = (news: Partial<typeof waiting>) => {
    waiting = { ...waiting, ...news }
    rerender()
    return result.current[0]
  }
  const pick = (tab: 'calls' | 'texts') => act(() => result.current[1](tab))
  expect(follow({ textCount: 1 })).toBe('texts')
  expect(follow({ callUuids: ['a'] })).toBe('calls')
  expect(follow({ textCount: 2 })).toBe('calls')
  pick('texts')
  expect(follow({ callUuids: ['a', 'b'] })).toBe('calls')
  pick('calls')
  expect(follow({ callUuids: [] })).toBe('calls')
  // A tab that the user selected stays until the next call.
  expect(follow({ textCount: 3 })).toBe('calls')
  expect(follow({ callUuids: ['c'] })).toBe('calls')
  expect(follow({ callUuids: [], textCount: 4 })).toBe('texts')
  expect(follow({ hasTexting: false })).toBe('calls')
})
