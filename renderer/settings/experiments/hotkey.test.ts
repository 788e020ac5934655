import { expect, it } from 'vitest'
import { parseHotkey, serializeHotkey } from './hotkey'

it.each([
  ['Shift+Ctrl+K', 'Shift+Ctrl+K'],
  ['Ctrl + Shift + K', 'Shift+Ctrl+K'],
  ['Meta+Space', 'Meta+Space'],
  ['Ctrl+k', undefined],
  ['Control+K', undefined],
  ['K', undefined],
  ['Ctrl+', undefined],
  ['', undefined],
  [undefined, undefined],
])('parses %s as %s', (text, keys) => {
  const hotkey = parseHotkey(text)
  expect(hotkey && serializeHotkey(hotkey)).toBe(keys)
})
