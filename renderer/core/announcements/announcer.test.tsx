import { act, render, renderHook, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { announce, useAnnouncer } from './announcer'
import { AnnouncerRegion } from './announcer-region'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  act(() => void vi.runAllTimers())
  vi.useRealTimers()
})

const pass = (ms: number) => act(() => void vi.advanceTimersByTime(ms))
const say = (...words: Parameters<typeof announce>) => act(() => announce(...words))
const spoken = () => [...document.querySelectorAll('[aria-live]')].map(region => region.textContent)

it('shows the first of several messages immediately and the last after a second, each for five seconds', () => {
  render(<AnnouncerRegion />)
  say('one')
  pass(150)
  say('two')
  pass(150)
  say('three')
  say('Call lost', 'assertive')
  expect(spoken()).toEqual(['one', 'Call lost'])
  pass(699)
  expect(spoken()[0]).toBe('one')
  pass(1)
  expect(spoken()[0]).toBe('three')
  pass(4_999)
  expect(spoken()).toEqual(['three', ''])
  pass(1)
  expect(spoken()).toEqual(['', ''])
})

it('repeats an equal message only after a second', () => {
  render(<AnnouncerRegion />)
  say('Saved')
  const first = screen.getByText('Saved')
  pass(900)
  say('Saved')
  pass(100)
  expect(screen.getByText('Saved')).toBe(first)
  say('Saved')
  expect(screen.getByText('Saved')).not.toBe(first)
})

it('clears the messages of a component when it unmounts or `clearWhenChanged` changes', () => {
  render(<AnnouncerRegion />)
  const { result, rerender, unmount } = renderHook(fax => useAnnouncer({ clearWhenChanged: fax }), {
    initialProps: 1,
  })
  act(() => result.current('Marked as read'))
  rerender(2)
  expect(spoken()[0]).toBe('')
  act(() => result.current('Marked as unread'))
  act(() => result.current('Fax deleted'))
  unmount()
  pass(1_000)
  expect(spoken()[0]).toBe('')

  const careless = renderHook(() => useAnnouncer())
  act(() => careless.result.current('Copied'))
  careless.unmount()
  expect(spoken()[0]).toBe('Copied')
})
