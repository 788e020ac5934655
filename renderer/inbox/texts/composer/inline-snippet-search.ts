// Users search for a snippet by typing a "#" in a text. The search is what follows it, up to the caret.

export interface InlineSnippetSearchState {
  /** The index of the "#". */
  start: number
  typed: string
}

/**
 * Returns the search after a change of the text: a new one if a "#" was typed, and undefined if there is none.
 */
export function getUpdatedSnippetSearch(
  inlineSearch: InlineSnippetSearchState | undefined,
  before: string,
  text: string,
  caret: number,
): InlineSnippetSearchState | undefined {
  if (inlineSearch) {
    const isStillPresent = text[inlineSearch.start] === '#' && caret > inlineSearch.start
    return isStillPresent ? { ...inlineSearch, typed: text.slice(inlineSearch.start + 1, caret) } : undefined
  }
  const isTyped = text.length === before.length + 1 && text[caret - 1] === '#'
  return isTyped && text[caret - 2] !== '#' ? { start: caret - 1, typed: '' } : undefined
}

/** Replaces the search in the text with a snippet, or removes it. */
export function replaceSearchWithSnippet(
  text: string,
  { start, typed }: InlineSnippetSearchState,
  snippet = '',
): string {
  const before = text.slice(0, start)
  const gap = snippet && before && !/\s$/.test(before) ? ' ' : ''
  return before + gap + snippet + text.slice(start + 1 + typed.length)
}

/** Returns the text with a "#" at its end and a search there, for users who press the button instead of the key. */
export function createSnippetSearchAtEnd(text: string): {
  text: string
  inlineSearch: InlineSnippetSearchState
} {
  const searchText = text.endsWith('#') ? text : text ? `${text} #` : '#'
  return { text: searchText, inlineSearch: { start: searchText.length - 1, typed: '' } }
}
