import { toAsciiDigits } from './digits'

const NOT_DIALABLE = /[^\d+*#]/g

/**
 * Returns the position of the caret after a phone field has formatted its text. The caret stays after the same digit,
 * even if the field added or removed digits before it.
 */
export function mapCaretAfterFormatting(text: string, caret: number, formatted: string): number {
  if (formatted === text) return caret
  const typedCharacters = toAsciiDigits(text).replace(NOT_DIALABLE, '')
  const formattedCharacters = formatted.replace(NOT_DIALABLE, '')
  const typedBeforeCaret = toAsciiDigits(text.slice(0, caret)).replace(NOT_DIALABLE, '').length
  const isUnchanged = formattedCharacters.startsWith(typedCharacters.slice(0, typedBeforeCaret))
  const formattedBeforeCaret = isUnchanged
    ? typedBeforeCaret
    : typedBeforeCaret + formattedCharacters.length - typedCharacters.length
  if (formattedBeforeCaret <= 0) return 0
  const positions = [...formatted.matchAll(/[\d+*#]/g)].map(({ index }) => index + 1)
  return positions[formattedBeforeCaret - 1] ?? formatted.length
}
