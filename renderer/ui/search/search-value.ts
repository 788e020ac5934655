import { toAsciiDigits } from '@/core/formats/digits'
import { formatPhoneNumberInput, removeExtension, sanitizePhoneNumber } from '@/core/formats/phone-numbers'

/** A search: `value` is the text to search for, and `label` the text that the field shows. */
export interface SearchValue {
  value: string
  label: string
}

export const SearchValue = {
  empty: Object.freeze<SearchValue>({ value: '', label: '' }),
  fromString: (text: string): SearchValue => ({ value: text, label: text }),
  fromLabel: (label: string): SearchValue => ({ value: label, label }),
  fromValueAndLabel: (value: string, label: string): SearchValue => ({ value, label }),
}

/** Returns whether a text is a phone number rather than a name: it has digits, and no letter of any script. */
export function isPhoneLikeInput(text: string): boolean {
  return /\p{Nd}/u.test(text) && !/\p{L}/u.test(text)
}

/** Numbers with more digits are formatted. Others may be an extension, or the start of a name such as "7 Eleven". */
const MAX_UNFORMATTED_DIGITS = 6

/** Returns the text to search for and the text to show. A phone number is formatted, a name is shown as typed. */
export function getFormattedInput(text: string): { clean: string; formatted: string } {
  if (!isPhoneLikeInput(text)) return { clean: text.trim(), formatted: text }
  const clean = sanitizePhoneNumber(removeExtension(text))
  const typed = toAsciiDigits(text)
  const digitCount = typed.replace(/\D/g, '').length
  return { clean, formatted: digitCount > MAX_UNFORMATTED_DIGITS ? formatPhoneNumberInput(text) : typed }
}
