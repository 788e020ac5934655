// Where in a text somebody is looking for a snippet: from a "#" up to the caret.

export interface SnippetMark {
  /** The place of the "#". */
  start: number
  typed: string
}

/** What has become of the mark, or whether one has begun, now that the text has changed. */
export function followMark(
  mark: SnippetMark | undefined,
  before: string,
  text: string,
  caret: number,
): SnippetMark | undefined {
  if (mark) {
    const isThere = text[mark.start] === '#' && caret > mark.start
    return isThere ? { ...mark, typed: text.slice(mark.start + 1, caret) } : undefined
  }
  const isTyped = text.length === before.length + 1 && text[caret - 1] === '#'
  return isTyped && text[caret - 2] !== '#' ? { start: caret - 1, typed: '' } : undefined
}

/** Puts the snippet, or nothing, in place of the mark. */
export function replaceMark(text: string, { start, typed }: SnippetMark, snippet = ''): string {
  const before = text.slice(0, start)
  const gap = snippet && before && !/\s$/.test(before) ? ' ' : ''
  return before + gap + snippet + text.slice(start + 1 + typed.length)
}

/** For whoever presses the button in place of the key. */
export function addMark(text: string): { text: string; mark: SnippetMark } {
  const marked = text.endsWith('#') ? text : text ? `${text} #` : '#'
  return { text: marked, mark: { start: marked.length - 1, typed: '' } }
}
