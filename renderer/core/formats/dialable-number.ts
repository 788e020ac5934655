// Finds the phone number in a text. A wrong digit would connect the user with a stranger. Digits that aren't understood
// are therefore dialed as written, so that the call fails.
import parsePhoneNumber, { type PhoneNumber } from 'libphonenumber-js/min'
import { toAsciiDigits } from './digits'

/** The country whose numbers are written without a country code. */
export type PhoneCountry = 'GB' | 'US'

/** Dialed before a country code, in place of the plus. */
export const EXIT_CODES = { GB: '00', US: '011' }

/**
 * A complete number without a plus or an exit code. The group is the national number. The first digits of
 * "141 496 0123" and "1470 …" may be a code for the caller ID.
 */
const NATIONAL_NUMBERS = { GB: /^(?:0|440?|(?!141|1470))([1-9]\d+)$/, US: /^1?([2-9]\d{9})$/ }

/** Numbers with fewer digits are extensions, short numbers or codes. */
const MIN_LENGTH = 7
/** Searching a longer text would take too long. */
const MAX_TEXT_LENGTH = 500

const SEPARATORS = '[ ).‐-―−-]*'
/** What can't continue a number: the end of the text, or a character that doesn't separate digits. */
const END = String.raw`${SEPARATORS}(?:$|[^ ).‐-―−\-\d])`
const STARTS_WITH_END = new RegExp(`^${END}`)
/** A number, and the text that can't belong to it. A bracket may open before the area code, but not later. */
const NUMBER_WITH_NOTE = new RegExp(
  String.raw`^(\D*\d(?:[ ().‐-―−-]*\d){${MIN_LENGTH - 1}}(?:${SEPARATORS}\d)*)${END}.*`,
  's',
)

const NUMBER_WITH_WORD = /(?<!\d[\s().-]*)(\d[\d\s().-]*)(?<=[\d.-])(?=[a-z])(?=[\w-]*[a-z]{3})([a-z\d-]+)/gi
/** Toll-free numbers and, in North America, area codes with three more digits. */
const STARTS_BEFORE_WORD = {
  GB: /^(?:0[38]|1\D*8([0-8])\1)/,
  US: /^(?:1\D*)?(?:8([0-8])\1|\d{3}\D+\d{3}\D*$)/,
}
/** Keypad digits of the letters A to Z. */
const KEYPAD_DIGITS = '22233344455566677778889999'

/** Returns the characters to dial, or an empty string if the text has no digits. */
export function findDialableNumber(text: string, country: PhoneCountry): string {
  if (text.length > MAX_TEXT_LENGTH) return ''
  const parts = splitAtWords(replaceKeypadLetters(toAsciiDigits(text), country)).map(part =>
    // In "445-3143x201", a local number and the extension have as many digits as the number of a stranger.
    /^[^\d+]*[1-9]/.test(part) ? removeNote(part) : part,
  )
  for (const part of parts) {
    const number = findCompleteNumber(part, country)
    if (number) return number
  }
  const part = parts.find(hasMinLength) ?? parts.find(part => /\d/.test(part)) ?? ''
  return getDialableCharacters(removeNote(part))
}

function removeNote(text: string): string {
  return text.replace(NUMBER_WITH_NOTE, '$1')
}

/** Replaces the word of a number such as "1-800-FLOWERS" with digits. "2103-Office" is an extension with a note. */
function replaceKeypadLetters(text: string, country: PhoneCountry): string {
  return text.replace(NUMBER_WITH_WORD, (match, start: string, word: string) => {
    const digits = start.replace(/\D/g, '')
    if (!STARTS_BEFORE_WORD[country].test(start) || digits.replace(/^1/, '').length >= MIN_LENGTH)
      return match
    const number = digits + word.replace(/[a-z]/gi, getKeypadDigit).replace(/\D/g, '')
    // The word may be longer than the number.
    return number.slice(0, /^[01]/.test(number) ? 11 : 10)
  })
}

function getKeypadDigit(letter: string): string {
  return KEYPAD_DIGITS.charAt(Number.parseInt(letter, 36) - 10)
}

function splitAtWords(text: string): string[] {
  return (
    text
      // A single letter between digits is a pause, the label of an extension, or a typing error.
      .replace(/(?<=\d[-.]?)\p{L}(?=\d)/gu, letter => (/[pwx]/i.test(letter) ? ',' : ' '))
      // Words such as "2nd" and "24h" after a number.
      .replace(/(?<=\d[^\d\p{L}]+)\d{1,2}(?=\p{L}{1,2}(?!\p{L}))/gu, '')
      // The server of a SIP address.
      .replace(/(?<=\d)@.*/s, '')
      .split(/\p{L}+|:\s/u)
  )
}

function findCompleteNumber(text: string, country: PhoneCountry): string | undefined {
  const starts = findStarts(text)
  const ends = starts.filter(({ isEnd }) => isEnd)
  const others = starts.filter(({ isEnd }) => !isEnd).reverse()
  for (const { start, isEnd } of [...ends, ...others]) {
    const characters = getDialableCharacters(start)
    const number = parseNumber(characters, country)
    const dialable = number && toDialedForm(characters, number, country)
    if (!dialable) continue
    // Digits that lack the first 0 are less certain to be a British number.
    const isAsWritten = dialable.length <= characters.length
    // The library may not know the latest area codes.
    const hasFullLength = /^\+(?:1[2-9]|44[1-9])\d{9}$/.test(number.number)
    const isComplete = isEnd
      ? number.isValid() || (isAsWritten && hasFullLength)
      : number.isValid() && isAsWritten && hasUsualGroups(start, number)
    if (isComplete) return dialable
  }
  return undefined
}

/** Returns the starts of a text that end with a group of digits, and whether a number must end there. */
function findStarts(text: string): { start: string; isEnd: boolean }[] {
  return [...text.matchAll(/\d(?!\d)/g)].map(({ index }) => ({
    start: text.slice(0, index + 1),
    isEnd: STARTS_WITH_END.test(text.slice(index + 1)),
  }))
}

function parseNumber(characters: string, country: PhoneCountry): PhoneNumber | undefined {
  const number = characters.includes('*') ? undefined : parsePhoneNumber(characters, country)
  return number && number.nationalNumber.length >= MIN_LENGTH ? number : undefined
}

/** Returns undefined if the digits aren't written like a number of the country. */
function toDialedForm(
  characters: string,
  { number, nationalNumber }: PhoneNumber,
  country: PhoneCountry,
): string | undefined {
  const exitCode = EXIT_CODES[country]
  if (characters.startsWith('+')) return number
  if (characters.startsWith(exitCode)) return exitCode + number.slice(1)
  if (NATIONAL_NUMBERS[country].exec(characters)?.[1] !== nationalNumber) return undefined
  return country === 'GB' ? `0${nationalNumber}` : nationalNumber
}

/** Returns whether the digits are separated as usual, or not at all. */
function hasUsualGroups(text: string, number: PhoneNumber): boolean {
  const groups = text.match(/\d+/g)?.join(' ') ?? ''
  const usualGroups = number
    .formatInternational()
    .replace(/^\S+\s/, '')
    .replace(/\D+/g, ' ')
  return !groups.includes(' ') || groups.endsWith(usualGroups)
}

/** Returns the digits and `*` as written, with a plus if one precedes them. */
function getDialableCharacters(text: string): string {
  return (/^[^\d*]*\+/.test(text) ? '+' : '') + text.replace(/[^\d*]/g, '')
}

function hasMinLength(text: string): boolean {
  return text.replace(/\D/g, '').length >= MIN_LENGTH
}
