import { act, renderHook } from '@testing-library/react'
import { expect, it } from 'vitest'
import { usePopupTab } from './shown-tab'

it('switches to the tab with new entries, preferring calls', () => {
  let waiting = { callUuids: [] as string[], textCount: 0, hasTexting: true }
  const { result, rerender } = renderHook(() => usePopupTab(waiting))
  const update = (changes: Partial<typeof waiting>) => {
    waiting = { ...waiting, ...changes }
    rerender()
    return result.current[0]
  }
  const select = (tab: 'calls' | 'texts') => act(() => result.current[1](tab))
  expect(update({ textCount: 1 })).toBe('texts')
  expect(update({ callUuids: ['a'] })).toBe('calls')
  expect(update({ textCount: 2 })).toBe('calls')
  select('texts')
  expect(update({ callUuids: ['a', 'b'] })).toBe('calls')
  select('calls')
  expect(update({ callUuids: [] })).toBe('calls')
  // A tab that the user selected stays until the next call.
  expect(update({ textCount: 3 })).toBe('calls')
  expect(update({ callUuids: ['c'] })).toBe('calls')
  expect(update({ callUuids: [], textCount: 4 })).toBe('texts')
  expect(update({ hasTexting: false })).toBe('calls')
})
