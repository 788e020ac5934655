import { formatPhoneNumberInput, toDialableNumber, toE164PhoneNumber } from '@/core/formats/phone-numbers'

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

/** Texts with fewer digits may be names, such as "7 Eleven". */
const MIN_NUMBER_LENGTH = 7

/** Returns the phone number to call for a text in a search field, or an empty string if it is a name. */
export function getTypedNumber(text: string): string {
  const number = toDialableNumber(text)
  return isPhoneLikeInput(text) || number.length >= MIN_NUMBER_LENGTH ? number : ''
}

/** Returns the text to search for and the text to show. A phone number is formatted, a name is shown as typed. */
export function getFormattedInput(text: string): { clean: string; formatted: string } {
  if (!isPhoneLikeInput(text)) return { clean: text.trim(), formatted: text }
  return { clean: getSearchedDigits(text), formatted: formatPhoneNumberInput(text) }
}

/** Returns what all spellings of a number contain. British numbers may be stored with a 0 or with +44. */
function getSearchedDigits(text: string): string {
  const number = toE164PhoneNumber(text)
  return number?.startsWith('+44') ? number.slice('+44'.length) : toDialableNumber(text)
}
