/*
 * Checks the announcer through the text of the rendered live regions, on a fake clock that also
 * controls `Date.now()`. The channels are module state shared by the tests, so the remaining
 * timers run after each test to empty them. The announced texts are listed with the polite region
 * first and the assertive one second.
 */
import { act, render, renderHook, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { announce, useAnnouncer } from './announcer'
import { AnnouncerRegion } from './announcer-region'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  // Must run before the real timers return, while the fake timeouts can still fire.
  act(() => void vi.runAllTimers())
  vi.useRealTimers()
})

const advanceTime = (ms: number) => act(() => void vi.advanceTimersByTime(ms))
const announceMessage = (...args: Parameters<typeof announce>) => act(() => announce(...args))
const getAnnouncedTexts = () =>
  [...document.querySelectorAll('[aria-live]')].map(region => region.textContent)

it('shows the first of several messages immediately and the last after a second, each for five seconds', () => {
  render(<AnnouncerRegion />)
  announceMessage('one')
  advanceTime(150)
  announceMessage('two')
  advanceTime(150)
  announceMessage('three')
  announceMessage('Call lost', 'assertive')
  expect(getAnnouncedTexts()).toEqual(['one', 'Call lost'])
  // The clock is at 300 ms. 'two' started a timer at 150 ms for the remaining 850 ms, and 'three'
  // only replaced the waiting text, so the change comes at 1000 ms.
  advanceTime(699)
  expect(getAnnouncedTexts()[0]).toBe('one')
  advanceTime(1)
  expect(getAnnouncedTexts()[0]).toBe('three')
  advanceTime(4_999)
  expect(getAnnouncedTexts()).toEqual(['three', ''])
  advanceTime(1)
  expect(getAnnouncedTexts()).toEqual(['', ''])
})

it('repeats an equal message only after a second', () => {
  render(<AnnouncerRegion />)
  announceMessage('Saved')
  const first = screen.getByText('Saved')
  advanceTime(900)
  announceMessage('Saved')
  // The call at 900 ms was ignored, not queued, so the element stays the same at 1000 ms.
  advanceTime(100)
  expect(screen.getByText('Saved')).toBe(first)
  announceMessage('Saved')
  expect(screen.getByText('Saved')).not.toBe(first)
})

it('clears the messages of a component when it unmounts or `clearWhenChanged` changes', () => {
  render(<AnnouncerRegion />)
  const { result, rerender, unmount } = renderHook(fax => useAnnouncer({ clearWhenChanged: fax }), {
    initialProps: 1,
  })
  act(() => result.current('Marked as read'))
  rerender(2)
  expect(getAnnouncedTexts()[0]).toBe('')
  act(() => result.current('Marked as unread'))
  act(() => result.current('Fax deleted'))
  // 'Fax deleted' is still waiting here, so unmounting must remove both the shown message and the
  // waiting one.
  unmount()
  advanceTime(1_000)
  expect(getAnnouncedTexts()[0]).toBe('')

  const permanent = renderHook(() => useAnnouncer())
  act(() => permanent.result.current('Copied'))
  permanent.unmount()
  expect(getAnnouncedTexts()[0]).toBe('Copied')
})
