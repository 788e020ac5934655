/*
 * Tests the clipboard hook with fake timers and a stub of the global `vantri.clipboard.writeText`.
 * Toasts are checked through the events that request them: a subscription made before each test
 * collects them in `outcomes`.
 */
import { act, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED } from '@/core/events/process-updated'
import { useCopyToClipboard } from './use-copy-to-clipboard'

const writeText = vi.fn()
const outcomes: string[] = []
let unsubscribe = () => {}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('vantri', { clipboard: { writeText } })
  // The array is shared by the tests, so it is emptied in place before each one.
  outcomes.length = 0
  unsubscribe = EmitterService.subscribe({
    eventType: PROCESS_UPDATED,
    callback: ({ operation, disposition }) => void outcomes.push(`${operation} ${disposition}`),
  })
})

afterEach(() => {
  unsubscribe()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('keeps `hasCopied` true until two seconds after the last copy', async () => {
  const { result } = renderHook(() => useCopyToClipboard())
  await act(() => result.current.copyToClipboard('204'))
  act(() => void vi.advanceTimersByTime(1_500))
  // This copy, 1,500 ms after the first, must cancel the first timer. Otherwise `hasCopied` would
  // end after another 500 ms. It also shows that undefined is written as an empty string.
  await act(() => result.current.copyToClipboard(undefined))
  expect(writeText.mock.calls).toEqual([['204'], ['']])
  act(() => void vi.advanceTimersByTime(1_999))
  expect(result.current.hasCopied).toBe(true)
  act(() => void vi.advanceTimersByTime(1))
  expect(result.current.hasCopied).toBe(false)
  expect(outcomes).toEqual(['copyToClipboard green.solid', 'copyToClipboard green.solid'])
})

it('returns the error, and shows no toast if the call has its own handler', async () => {
  const consoleError = vi.spyOn(console, 'error').mockReturnValue()
  const { result } = renderHook(() => useCopyToClipboard())
  // The rejection is a plain string, which the hook has to wrap in an `Error`.
  writeText.mockRejectedValueOnce('no shell')
  await act(() => result.current.copyToClipboard('204'))
  expect(result.current.error).toEqual(new Error('no shell'))
  expect(consoleError).toHaveBeenCalledWith('no shell')
  act(() => result.current.doReset())
  expect(result.current.error).toBeUndefined()

  const [onSuccess, onFailure] = [vi.fn(), vi.fn()]
  // An error without a message makes the hook pass on its fallback text.
  writeText.mockRejectedValueOnce(new Error(''))
  await act(() => result.current.copyToClipboard('204', onSuccess, onFailure))
  // The rejection was set up for one call, so this one succeeds.
  await act(() => result.current.copyToClipboard('204', onSuccess, onFailure))
  expect(onFailure.mock.calls).toEqual([['Failed to copy to clipboard']])
  expect(onSuccess).toHaveBeenCalledOnce()
  expect(outcomes).toEqual(['copyToClipboard red.solid'])
})
