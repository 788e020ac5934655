/*
 * Simulates short and long presses with fake timers and reads the remaining digits after each
 * step.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { useState } from 'react'
import { expect, it, vi } from 'vitest'
import { DeleteDigitButton } from './delete-digit-button'

function Field() {
  // The button is rendered only while digits remain, so the last deletion also unmounts it.
  const [digits, setDigits] = useState('12345')
  return (
    <>
      <output>{digits}</output>
      {digits && <DeleteDigitButton onDelete={() => setDigits(typed => typed.slice(0, -1))} />}
    </>
  )
}

it('deletes one digit per click, and continues while it is held', () => {
  vi.useFakeTimers()
  render(<Field />)
  const button = screen.getByRole('button', { name: 'Backspace' })
  const typed = () => screen.getByRole('status').textContent
  const wait = (milliseconds: number) => act(() => vi.advanceTimersByTime(milliseconds))
  fireEvent.pointerDown(button)
  // 200 ms is shorter than the 400 ms before the first repeat, so the click alone deletes a digit.
  wait(200)
  fireEvent.pointerUp(button)
  fireEvent.click(button)
  wait(1000)
  expect(typed()).toBe('1234')

  fireEvent.pointerDown(button)
  wait(400)
  expect(typed()).toBe('123')
  // Repeats fall at 550 and 700 ms after the press, which turns "123" into "1".
  wait(300)
  expect(typed()).toBe('1')
  wait(1000)
  // The timer count of 0 shows that unmounting has stopped the repetition.
  expect([typed(), screen.queryByRole('button'), vi.getTimerCount()]).toEqual(['', null, 0])
  vi.useRealTimers()
})
