/*
 * Fires synthetic key events and checks how the keyboard hooks match them. `listen` registers its
 * sequences in a single hook and returns a mock for each, in the same order, so that a test can
 * see how sequences affect each other. The result of `press` shows whether a hook consumed the
 * key.
 */
import { fireEvent, renderHook } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import { isKeyForLetter, useKeyPress } from './key-press'
import { type KeySequenceBinding, useKeySequences } from './key-sequences'

/**
 * Serves both as a step of a sequence and as the data of a key event, so the two agree unless a
 * test overrides a field.
 */
const CHORD = { code: 'KeyP', ctrlKey: true, altKey: true, shiftKey: true }

/** Presses a key. Returns false if the page prevented the default action. */
const press = (key: object, target: Node = document.body) => fireEvent.keyDown(target, key)

function listen(...keys: KeySequenceBinding['keys'][]) {
  const callbacks = keys.map(() => vi.fn())
  const sequences = keys.map((steps, index) => ({ keys: steps, callback: callbacks[index] ?? vi.fn() }))
  renderHook(() => useKeySequences(sequences))
  return callbacks
}

it('completes a sequence with exact modifiers, and restarts it after any other key', () => {
  const [openPopup] = listen([CHORD, CHORD])
  press(CHORD)
  // Without Shift, this press breaks the sequence. The next chord is a first step again, not the
  // second.
  press({ ...CHORD, shiftKey: false })
  press(CHORD)
  expect(openPopup).not.toHaveBeenCalled()
  // Pressing modifier keys alone keeps the progress, so the chord after them completes the
  // sequence.
  for (const code of ['ControlLeft', 'AltLeft', 'ShiftLeft']) press({ code })
  expect(press(CHORD)).toBe(false)
  expect(openPopup).toHaveBeenCalledOnce()
})

it('ignores key presses in form fields', () => {
  const [openPopup] = listen([CHORD, CHORD])
  const field = document.body.appendChild(document.createElement('input'))
  expect([press(CHORD, field), press(CHORD, field)]).toEqual([true, true])
  expect(openPopup).not.toHaveBeenCalled()
  field.remove()
})

it('restarts a sequence at its first key, and continues after a callback throws', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const [failing, cheat] = listen([{ code: 'KeyB' }], [{ code: 'KeyA' }, { code: 'KeyA' }, { code: 'KeyB' }])
  failing?.mockImplementation(() => {
    throw new Error('broken')
  })
  // After the third A, the last two don't count as A, A, so this B completes nothing. The later A,
  // A, B does, although the other callback throws on the same B.
  for (const code of ['KeyA', 'KeyA', 'KeyA', 'KeyB']) press({ code })
  expect(cheat).not.toHaveBeenCalled()
  for (const code of ['KeyA', 'KeyA', 'KeyB']) press({ code })
  expect(cheat).toHaveBeenCalledOnce()
})

it('returns the pressed key, or calls `onPress` for keys that pass the filter', () => {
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

// A typed Latin letter counts wherever its key is. For the Korean letter, the key position
// decides, but a comma at that position isn't an M.
it.each([
  ['m', 'Semicolon', true],
  ['M', 'KeyM', true],
  ['ㅡ', 'KeyM', true],
  [',', 'KeyM', false],
  ['ArrowLeft', 'ArrowLeft', false],
])('recognizes the key "%s" at %s as the letter M: %s', (key, code, isExpected) => {
  expect(isKeyForLetter(new KeyboardEvent('keydown', { key, code }), 'm')).toBe(isExpected)
})
