import { expect, it } from 'vitest'
import { addMark, followMark, replaceMark, type SnippetMark } from './snippet-mark'

/** Types letter for letter; "⌫" takes the last one back. */
function type(keys: string, text = '', caret = text.length) {
  let mark: SnippetMark | undefined
  for (const key of keys) {
    const start = key === '⌫' ? caret - 1 : caret
    const next = text.slice(0, start) + (key === '⌫' ? '' : key) + text.slice(caret)
    const nextCaret = key === '⌫' ? start : start + 1
    mark = followMark(mark, text, next, nextCaret)
    text = next
    caret = nextCaret
  }
  return { text, mark }
}

it.each([
  ['Hi #ho', 'ho'],
  ['#good morning', 'good morning'],
  ['#ab⌫', 'a'],
  ['#a⌫⌫', undefined],
  ['##', '#'],
  ['No. 7', undefined],
])('looks for a snippet after %o: %o', (keys, typed) => {
  expect(type(keys).mark?.typed).toBe(typed)
})

it('begins no search right after a "#"', () => {
  expect(type('#', 'a#').mark).toBeUndefined()
})

it.each([
  ['#ho', 'Open.'],
  ['Hi#ho', 'Hi Open.'],
  ['Hi #ho', 'Hi Open.'],
])('puts it in place of what was typed: %o', (keys, expected) => {
  const { text, mark } = type(keys)
  expect(mark && replaceMark(text, mark, 'Open.')).toBe(expected)
})

it('keeps what stands behind it', () => {
  const { text, mark } = type('#ho', 'Hi  Bye', 3)
  expect(mark && [replaceMark(text, mark, 'Open.'), replaceMark(text, mark)]).toEqual([
    'Hi Open. Bye',
    'Hi  Bye',
  ])
})

it.each([
  ['', '#'],
  ['Hi', 'Hi #'],
  ['Hi #', 'Hi #'],
])('marks the end of %o for the button', (text, expected) => {
  expect(addMark(text)).toEqual({ text: expected, mark: { start: expected.length - 1, typed: '' } })
})
