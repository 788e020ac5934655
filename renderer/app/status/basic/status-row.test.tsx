import { act, fireEvent, render, screen } from '@testing-library/react'
import { Headset } from 'lucide-react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { getScreenReaderAnnouncement } from '@/core/announcements/announcer'
import type { Health } from '../health'
import { StatusRow } from './status-row'

const REFUSED: Health = { level: 'degraded', label: 'Registration error' }
const onClick = vi.fn()

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function show() {
  const draw = (health: Health, outcome: unknown) => (
    <StatusRow
      icon={Headset}
      title="Phone service"
      health={health}
      outcome={outcome}
      {...(health === REFUSED && { actions: [{ label: 'Reconnect', onClick }] })}
    />
  )
  const { rerender } = render(draw(REFUSED, 'first error'))
  return (health: Health, outcome: unknown) => rerender(draw(health, outcome))
}
const button = () => screen.getByRole('button')
const isBusy = () => button().getAttribute('aria-busy') === 'true'

it('announces that an action has failed again or takes too long', () => {
  const become = show()
  for (const fail of [
    () => become(REFUSED, 'second error'),
    () => act(() => vi.advanceTimersByTime(10_000)),
  ]) {
    act(() => button().focus())
    fireEvent.click(button())
    expect(isBusy()).toBe(true)
    const before = getScreenReaderAnnouncement('polite')?.id
    fail()
    expect([isBusy(), getScreenReaderAnnouncement('polite')?.message]).toEqual([false, 'Registration error'])
    expect(getScreenReaderAnnouncement('polite')?.id).not.toBe(before)
    act(() => vi.advanceTimersByTime(5_000))
  }
})

it('moves the focus from a button that disappears to the result of its action', () => {
  const become = show()
  act(() => button().focus())
  fireEvent.click(button())
  become({ level: 'healthy', label: 'Registered & ready' }, null)
  expect(document.activeElement?.textContent).toBe('Registered & ready')
})
