import { fireEvent, renderHook } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import { isLetterKey, useKeyPress } from './key-press'
import { type KeySequence, useKeySequences } from './key-sequences'

const CHORD = { code: 'KeyP', ctrlKey: true, altKey: true, shiftKey: true }

/** Presses a key and tells whether the page left the event to the browser. */
const press = (key: object, target: Node = document.body) => fireEvent.keyDown(target, key)

function listen(...keys: KeySequence['keys'][]) {
  const callbacks = keys.map(() => vi.fn())
  const sequences = keys.map((steps, index) => ({ keys: steps, callback: callbacks[index] ?? vi.fn() }))
  renderHook(() => useKeySequences(sequences))
  return callbacks
}

it('completes a sequence of exact chords, and starts over at any other key', () => {
  const [openPopup] = listen([CHORD, CHORD])
  press(CHORD)
  press({ ...CHORD, shiftKey: false })
  press(CHORD)
  expect(openPopup).not.toHaveBeenCalled()
  for (const code of ['ControlLeft', 'AltLeft', 'ShiftLeft']) press({ code })
  expect(press(CHORD)).toBe(false)
  expect(openPopup).toHaveBeenCalledOnce()
})

it('leaves form fields alone', () => {
  const [openPopup] = listen([CHORD, CHORD])
  const field = document.body.appendChild(document.createElement('input'))
  expect([press(CHORD, field), press(CHORD, field)]).toEqual([true, true])
  expect(openPopup).not.toHaveBeenCalled()
  field.remove()
})

it('restarts at the first key alone, and goes on after a callback that throws', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const [failing, cheat] = listen([{ code: 'KeyB' }], [{ code: 'KeyA' }, { code: 'KeyA' }, { code: 'KeyB' }])
  failing?.mockImplementation(() => {
    throw new Error('broken')
  })
  for (const code of ['KeyA', 'KeyA', 'KeyA', 'KeyB']) press({ code })
  expect(cheat).not.toHaveBeenCalled()
  for (const code of ['KeyA', 'KeyA', 'KeyB']) press({ code })
  expect(cheat).toHaveBeenCalledOnce()
})

it('gives the key that is held down, or each key that passes the filter to a callback', () => {
  const { result } = renderHook(() => useKeyPress())
  press({ key: 'x' })
  expect(result.current?.key).toBe('x')
  fireEvent.keyUp(window, { key: 'x' })
  expect(result.current).toBeNull()

  const onPress = vi.fn()
  renderHook(() => useKeyPress({ filter: event => event.key === 'Enter', onPress }))
  press({ key: 'x' })
  press({ key: 'Enter' })
  expect(onPress.mock.calls.map(([event]) => event.key)).toEqual(['Enter'])
})

it.each([
  ['m', 'Semicolon', true],
  ['M', 'KeyM', true],
  ['ㅡ', 'KeyM', true],
  [',', 'KeyM', false],
  ['ArrowLeft', 'ArrowLeft', false],
])('knows whether the key "%s" at %s is that of the letter M', (key, code, isExpected) => {
  expect(isLetterKey(new KeyboardEvent('keydown', { key, code }), 'm')).toBe(isExpected)
})
