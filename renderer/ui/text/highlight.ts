interface TextPart {
  text: string
  isMatch: boolean
}

/**
 * Cuts a text where the queries occur in it, in either case. Characters of `ignored` may stand between those of
 * a match: with "-", " ", "(" and ")", the query 5550 marks "555) 0" in "(555) 012".
 */
export function findMatches(text: string, queries: string[], ignored: string[] = []): TextPart[] {
  const { letters, positions } = readLetters(text, ignored)
  const isMarked = new Array<boolean>(text.length).fill(false)
  for (const query of queries) {
    const wanted = readLetters(query, ignored).letters
    if (!wanted) continue
    for (let at = letters.indexOf(wanted); at >= 0; at = letters.indexOf(wanted, at + 1)) {
      const last = positions[at + wanted.length - 1] ?? 0
      isMarked.fill(true, positions[at], last + 1)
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

/** The characters that count, in lower case, and where each of them stands in the text. */
function readLetters(text: string, ignored: string[]): { letters: string; positions: number[] } {
  let letters = ''
  const positions: number[] = []
  for (const [index, character] of text.split('').entries()) {
    if (ignored.includes(character)) continue
    const lower = character.toLowerCase()
    letters += lower
    for (let count = 0; count < lower.length; count++) positions.push(index)
  }
  return { letters, positions }
}
