import { normalizeForSearch } from '@/core/formats/text'

interface TextPart {
  text: string
  isMatch: boolean
}

/**
 * Splits a text into matches of the queries and the parts between them, ignoring case and accents. Characters of
 * `ignored` may occur inside a match: with "-", " ", "(" and ")", the query 5550 matches "555) 0" in "(555) 012".
 */
export function splitTextByMatches(text: string, queries: string[], ignored: string[] = []): TextPart[] {
  const { letters, positions } = readLetters(text, ignored)
  const isMatched = new Array<boolean>(text.length).fill(false)
  for (const query of queries) {
    const queryLetters = readLetters(query, ignored).letters
    if (!queryLetters) continue
    for (
      let start = letters.indexOf(queryLetters);
      start >= 0;
      start = letters.indexOf(queryLetters, start + 1)
    ) {
      isMatched.fill(true, positions[start]?.start, positions[start + queryLetters.length - 1]?.end)
    }
  }
  const parts: TextPart[] = []
  for (const [index, character] of text.split('').entries()) {
    const isMatch = isMatched[index] === true
    const part = parts.at(-1)
    if (part?.isMatch === isMatch) part.text += character
    else parts.push({ text: character, isMatch })
  }
  return parts
}

interface Position {
  start: number
  end: number
}

/** Returns the letters to compare, without case and accents, and the position of each one in the text. */
function readLetters(text: string, ignored: string[]): { letters: string; positions: Position[] } {
  let letters = ''
  const positions: Position[] = []
  // A letter stays together with the accents and vowel signs that follow it.
  for (const { 0: character, index } of text.matchAll(/.\p{M}*/gsu)) {
    if (ignored.includes(character)) continue
    const normalized = normalizeForSearch(character)
    letters += normalized
    const position = { start: index, end: index + character.length }
    for (let count = 0; count < normalized.length; count++) positions.push(position)
  }
  return { letters, positions }
}
