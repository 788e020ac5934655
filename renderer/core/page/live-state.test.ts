import { act, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useDisclosure } from './disclosure'
import { useElapsedTime } from './elapsed-time'

beforeEach(() => void vi.useFakeTimers({ now: 1_000_000_000_000 }))
afterEach(() => void vi.useRealTimers())

const advanceTime = (milliseconds: number) => act(() => vi.advanceTimersByTime(milliseconds))

it('counts the time since the start, and restarts with another start time', () => {
  const start = new Date(Date.now() - 3_598_000)
  const { result, rerender } = renderHook(useElapsedTime, { initialProps: start })
  expect(result.current).toBe('59:58')
  advanceTime(2_000)
  expect(result.current).toBe('1:00:00')
  rerender(new Date())
  expect(result.current).toBe('0:00')
  advanceTime(5_400)
  expect(result.current).toBe('0:05')
})

it('opens and closes with a delay, and replaces the last change by a debounced one', () => {
  const { result, unmount } = renderHook(() => useDisclosure())
  const callback = vi.fn()
  act(() => result.current.open({ delay: 100, callback }))
  act(() => result.current.close({ debounceTimeout: 50, delay: 100 }))
  advanceTime(149)
  expect(callback).not.toHaveBeenCalled()
  act(() => result.current.toggle({ callback }))
  expect(result.current).toMatchObject({ isOpen: true, isClosed: false, isReset: false })
  advanceTime(1)
  expect(result.current).toMatchObject({ isOpen: false, isReset: true })
  act(() => result.current.set(true, { delay: 10, callback }))
  unmount()
  advanceTime(1_000)
  expect(callback).toHaveBeenCalledTimes(1)
})
