import { act, fireEvent, render, screen } from '@testing-library/react'
import { Headset } from 'lucide-react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { getScreenReaderAnnouncement } from '@/core/announcements/announcer'
import type { Health } from '../health'
import { StatusRow } from './status-row'

const REGISTRATION_ERROR: Health = { level: 'degraded', label: 'Registration error' }
const onClick = vi.fn()

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function renderRow() {
  const createRow = (health: Health, outcome: unknown) => (
    <StatusRow
      icon={Headset}
      title="Phone service"
      health={health}
      outcome={outcome}
      {...(health === REGISTRATION_ERROR && { actions: [{ label: 'Reconnect', onClick }] })}
    />
  )
  const { rerender } = render(createRow(REGISTRATION_ERROR, 'first error'))
  return (health: Health, outcome: unknown) => rerender(createRow(health, outcome))
}
const getButton = () => screen.getByRole('button')
const isBusy = () => getButton().getAttribute('aria-busy') === 'true'

it('announces that an action has failed again or takes too long', () => {
  const update = renderRow()
  for (const fail of [
    () => update(REGISTRATION_ERROR, 'second error'),
    () => act(() => vi.advanceTimersByTime(10_000)),
  ]) {
    act(() => getButton().focus())
    fireEvent.click(getButton())
    expect(isBusy()).toBe(true)
    const before = getScreenReaderAnnouncement('polite')?.id
    fail()
    expect([isBusy(), getScreenReaderAnnouncement('polite')?.message]).toEqual([false, 'Registration error'])
    expect(getScreenReaderAnnouncement('polite')?.id).not.toBe(before)
    act(() => vi.advanceTimersByTime(5_000))
  }
})

it('moves the focus from a button that disappears to the result of its action', () => {
  const update = renderRow()
  act(() => getButton().focus())
  fireEvent.click(getButton())
  update({ level: 'healthy', label: 'Registered & ready' }, null)
  expect(document.activeElement?.textContent).toBe('Registered & ready')
})
