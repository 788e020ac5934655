import { expect, it } from 'vitest'
import { isFreeHotkey } from './free-hotkeys'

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
])('lets a page have %s from all programs: %s', (accelerator, isFree) => {
  expect(isFreeHotkey(accelerator)).toBe(isFree)
})
