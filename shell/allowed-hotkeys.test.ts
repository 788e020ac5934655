/*
 * Checks that a global shortcut needs a modifier besides Shift and leaves the usual editing
 * shortcuts alone.
 */
import { expect, it } from 'vitest'
import { isHotkeyAllowed } from './allowed-hotkeys'

// Repeated modifiers count once: `Ctrl+Ctrl+C` is refused just like `Ctrl+C`.
it.each([
  ['Ctrl+Shift+D', true],
  ['Shift+Ctrl+Alt+C', true],
  ['Alt+A', true],
  ['Meta+7', true],
  ['A', false],
  ['Shift', false],
  ['Shift+A', false],
  ['Shift+Shift+A', false],
  ['Ctrl+C', false],
  ['Ctrl+Ctrl+C', false],
  ['Meta+V', false],
  ['Shift+Ctrl+Z', false],
  ['Shift+Ctrl+Left', false],
  ['CommandOrControl+C', false],
  ['Ctrl+c', false],
  ['Ctrl+', false],
  ['', false],
])('allows %s as a global shortcut: %s', (accelerator, isFree) => {
  expect(isHotkeyAllowed(accelerator)).toBe(isFree)
})
