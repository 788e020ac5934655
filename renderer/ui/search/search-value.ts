import { toAsciiDigits } from '@/core/formats/digits'
import { formatPhoneNumber, sanitizeTypedNumber } from '@/core/formats/phone-numbers'

/** A search as it is looked up, and as its field shows it. */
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

/** Digits and signs alone are a number; a letter of any script makes the text a name. */
export function isPhoneLikeInput(text: string): boolean {
  return /\p{Nd}/u.test(text) && !/\p{L}/u.test(text)
}

/** The longest extension or short code, and whatever number a name may begin with: "7 Eleven". */
const MOST_DIGITS_LEFT_ALONE = 6

/** A number is looked up by its digits and shown as numbers are written; a name stays as typed. */
export function getFormattedInput(text: string): { clean: string; formatted: string } {
  if (!isPhoneLikeInput(text)) return { clean: text.trim(), formatted: text }
  const clean = sanitizeTypedNumber(text)
  const typed = toAsciiDigits(text)
  const digitCount = typed.replace(/\D/g, '').length
  return { clean, formatted: digitCount > MOST_DIGITS_LEFT_ALONE ? formatPhoneNumber(clean) : typed }
}
