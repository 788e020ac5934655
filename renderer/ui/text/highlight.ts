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
  const { letters, places } = readLetters(text, ignored)
  const isMarked = new Array<boolean>(text.length).fill(false)
  for (const query of queries) {
    const wanted = readLetters(query, ignored).letters
    if (!wanted) continue
    for (let at = letters.indexOf(wanted); at >= 0; at = letters.indexOf(wanted, at + 1)) {
      isMarked.fill(true, places[at]?.start, places[at + wanted.length - 1]?.end)
    }
  }
  const parts: TextPart[] = []
  for (const [index, character] of text.split('').entries()) {
    const isMatch = isMarked[index] === true
    const part = parts.at(-1)
    if (part?.isMatch === isMatch) part.text += character
    else parts.push({ text: character, isMatch })
  }
  return parts
}

interface Place {
  start: number
  end: number
}

/** Returns the letters to compare, without case and accents, and the position of each one in the text. */
function readLetters(text: string, ignored: string[]): { letters: string; places: Place[] } {
  let letters = ''
  const places: Place[] = []
  // A letter stays together with the accents and vowel signs that follow it.
  for (const { 0: character, index } of text.matchAll(/.\p{M}*/gsu)) {
    if (ignored.includes(character)) continue
    const folded = normalizeForSearch(character)
    letters += folded
    const place = { start: index, end: index + character.length }
    for (let count = 0; count < folded.length; count++) places.push(place)
  }
  return { letters, places }
}
