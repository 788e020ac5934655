import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ignoreAccidentalClicks } from '@/core/page/accidental-clicks'
import { removeCall } from '@/telephony/calls/call-list'
import { clearMockCalls, mockCalls } from '../mock-calls'
import { CallControlButton } from './call-control-button'

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'] })
  return ignoreAccidentalClicks()
})
afterEach(() => {
  act(clearMockCalls)
  vi.useRealTimers()
})

it('ignores clicks that were meant for another call or action, but not after a change of another call', () => {
  mockCalls({ doctor: { direction: 'outbound' }, patient: { isOnHold: true }, caller: { status: 'RINGING' } })
  const onClick = vi.fn()
  const { rerender } = render(<CallControlButton type="NEW" onClick={onClick} />)
  const click = () => {
    onClick.mockClear()
    fireEvent.click(screen.getByRole('button'))
    return onClick.mock.calls.length > 0
  }
  const wait = () => act(() => vi.advanceTimersByTime(500))
  wait()
  rerender(<CallControlButton type="MERGE" onClick={onClick} />)
  expect(click()).toBe(false)
  wait()
  act(() => removeCall('caller'))
  expect(click()).toBe(true)
  wait()
  act(() => removeCall('doctor'))
  expect(click()).toBe(false)
  wait()
  expect(click()).toBe(true)
})
