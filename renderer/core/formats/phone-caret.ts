import { toAsciiDigits } from './digits'

const NOT_DIALABLE = /[^\d+*#]/g

/**
 * Where the caret belongs once a phone field has rewritten what was typed: behind the same digit as before. Digits
 * that the field added or dropped in front of it are allowed for.
 */
export function mapCaretAfterFormatting(text: string, caret: number, formatted: string): number {
  const typed = toAsciiDigits(text).replace(NOT_DIALABLE, '')
  const shown = formatted.replace(NOT_DIALABLE, '')
  const passed = toAsciiDigits(text.slice(0, caret)).replace(NOT_DIALABLE, '').length
  const isUnchanged = shown.startsWith(typed.slice(0, passed))
  const wanted = isUnchanged ? passed : passed + shown.length - typed.length
  if (wanted <= 0) return 0
  const positions = [...formatted.matchAll(/[\d+*#]/g)].map(({ index }) => index + 1)
  return positions[wanted - 1] ?? formatted.length
}
