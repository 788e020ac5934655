import { expect, it } from 'vitest'
import {
  createSnippetSearchAtEnd,
  getUpdatedSnippetSearch,
  type InlineSnippetSearchState,
  replaceSearchWithSnippet,
} from './inline-snippet-search'

/** Types one character after the other. "⌫" deletes the previous one. */
function type(keys: string, text = '', caret = text.length) {
  let inlineSearch: InlineSnippetSearchState | undefined
  for (const key of keys) {
    const start = key === '⌫' ? caret - 1 : caret
    const next = text.slice(0, start) + (key === '⌫' ? '' : key) + text.slice(caret)
    const nextCaret = key === '⌫' ? start : start + 1
    inlineSearch = getUpdatedSnippetSearch(inlineSearch, text, next, nextCaret)
    text = next
    caret = nextCaret
  }
  return { text, inlineSearch }
}

it.each([
  ['Hi #ho', 'ho'],
  ['#good morning', 'good morning'],
  ['#ab⌫', 'a'],
  ['#a⌫⌫', undefined],
  ['##', '#'],
  ['No. 7', undefined],
])('searches for a snippet after %o: %o', (keys, typed) => {
  expect(type(keys).inlineSearch?.typed).toBe(typed)
})

it('starts no search if the character before the typed "#" is also a "#"', () => {
  expect(type('#', 'a#').inlineSearch).toBeUndefined()
})

it.each([
  ['#ho', 'Open.'],
  ['Hi#ho', 'Hi Open.'],
  ['Hi #ho', 'Hi Open.'],
])('replaces the typed search with the snippet: %o', (keys, expected) => {
  const { text, inlineSearch } = type(keys)
  expect(inlineSearch && replaceSearchWithSnippet(text, inlineSearch, 'Open.')).toBe(expected)
})

it('keeps the text after the caret', () => {
  const { text, inlineSearch } = type('#ho', 'Hi  Bye', 3)
  expect(
    inlineSearch && [
      replaceSearchWithSnippet(text, inlineSearch, 'Open.'),
      replaceSearchWithSnippet(text, inlineSearch),
    ],
  ).toEqual(['Hi Open. Bye', 'Hi  Bye'])
})

it.each([
  ['', '#'],
  ['Hi', 'Hi #'],
  ['Hi #', 'Hi #'],
])('starts a search at the end of %o when the button is pressed', (text, expected) => {
  expect(createSnippetSearchAtEnd(text)).toEqual({
    text: expected,
    inlineSearch: { start: expected.length - 1, typed: '' },
  })
})
