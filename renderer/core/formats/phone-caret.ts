import { toAsciiDigits } from './digits'

const NOT_DIALABLE = /[^\d+*#]/g

/**
 * Returns the position of the caret after a phone field has formatted its text. The caret stays after the same digit,
 * even if the field added or removed digits before it.
 */
export function mapCaretAfterFormatting(text: string, caret: number, formatted: string): number {
  if (formatted === text) return caret
  const typed = toAsciiDigits(text).replace(NOT_DIALABLE, '')
  const shown = formatted.replace(NOT_DIALABLE, '')
  const passed = toAsciiDigits(text.slice(0, caret)).replace(NOT_DIALABLE, '').length
  const isUnchanged = shown.startsWith(typed.slice(0, passed))
  const wanted = isUnchanged ? passed : passed + shown.length - typed.length
  if (wanted <= 0) return 0
  const positions = [...formatted.matchAll(/[\d+*#]/g)].map(({ index }) => index + 1)
  return positions[wanted - 1] ?? formatted.length
}
