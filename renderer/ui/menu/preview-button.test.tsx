import { act, fireEvent, render, screen } from '@testing-library/react'
import { Voicemail } from 'lucide-react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { PreviewButton } from './preview-button'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const ask = vi.fn(() => 'Please call me back.')
const Words = () => ask()
const wait = (duration: number) => act(() => vi.advanceTimersByTime(duration))

it('shows the preview while the pointer rests on the button or on the preview itself', () => {
  render(<PreviewButton actionIcon={Voicemail} tooltipText="Voicemail" preview={<Words />} />)
  const button = screen.getByRole('button', { name: 'Voicemail' })

  fireEvent.pointerEnter(button)
  wait(100)
  fireEvent.pointerLeave(button)
  wait(1_000)
  expect(ask).not.toHaveBeenCalled()

  fireEvent.pointerEnter(button)
  wait(200)
  const words = screen.getByText('Please call me back.')
  fireEvent.pointerLeave(button)
  wait(50)
  fireEvent.pointerEnter(words)
  wait(1_000)
  expect(words.isConnected).toBe(true)
  fireEvent.pointerLeave(words)
  wait(150)
  expect(words.isConnected).toBe(false)
})
