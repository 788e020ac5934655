/*
 * Renders the keypad next to two fields and a menu, sends key presses to them, and checks the
 * callback and the tone separately, since a key can cause one without the other.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, it, vi } from 'vitest'
import { Dialpad } from './dialpad'
import { playDtmfTone } from './dtmf-tones'

// Vitest moves this above the imports, so the keypad gets the mocked tones too and no audio is
// played.
vi.mock(import('./dtmf-tones'))

const onButtonClick = vi.fn()
/**
 * Returns `false` if a handler has prevented the default action of the key.
 */
const press = (key: string, target: Element = document.body, more = {}) =>
  fireEvent.keyDown(target, { key, ...more })

beforeEach(() => {
  vi.clearAllMocks()
  render(
    <>
      <input aria-label="Note" />
      <input aria-label="Number" data-keypad-input="" />
      <div role="menu" data-testid="menu" />
      <Dialpad onButtonClick={onButtonClick} />
    </>,
  )
})

// The letter is no keypad key, and Ctrl+1 is a shortcut, so only "5" and "#" count.
it('handles clicks and key presses, and plays the tones', async () => {
  await userEvent.click(screen.getByRole('button', { name: '5' }))
  press('#')
  press('a')
  press('1', document.body, { ctrlKey: true })
  expect(onButtonClick.mock.calls).toEqual([['5'], ['#']])
  expect(vi.mocked(playDtmfTone).mock.calls).toEqual([['5'], ['#']])
})

it('ignores keys in other fields and menus, and lets its own field insert the digits', () => {
  press('1', screen.getByLabelText('Note'))
  press('1', screen.getByTestId('menu'))
  expect(playDtmfTone).not.toHaveBeenCalled()
  const isTyped = press('1', screen.getByLabelText('Number'))
  expect([isTyped, onButtonClick.mock.calls.length]).toEqual([true, 0])
  expect(playDtmfTone).toHaveBeenCalledExactlyOnceWith('1')
})
