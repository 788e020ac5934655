// Formats and parses phone numbers. This module includes the numbering plans of all countries. Because of its size,
// pages before the sign-in must not import it.
import parsePhoneNumber, { type PhoneNumber } from 'libphonenumber-js/min'
import { getApiEnvironment, getRegionForEnvironment } from '../platform/environment'
import { EXIT_CODES, findDialableNumber, type PhoneCountry } from './dialable-number'
import { toAsciiDigits } from './digits'

const CALLING_CODES = { GB: '44', US: '1' }

/** Returns the country whose numbers are shown without a country code. */
export function getDefaultPhoneCountry(): PhoneCountry {
  return getRegionForEnvironment(getApiEnvironment()).abbreviation === 'UK' ? 'GB' : 'US'
}

/**
 * Returns the number that a text means, with the characters to dial. Notes, extensions and further numbers are ignored.
 * Every number that is called, texted, faxed, blocked or stored comes from here. Returns an empty string if the text has
 * no digits.
 */
export function toDialableNumber(text: string): string {
  return findDialableNumber(text, getDefaultPhoneCountry())
}

/**
 * Returns whether a text is an emergency number of the user's region. A PBX may also connect it after a plus, the country
 * code, or the 9 for an outside line.
 */
export function isEmergencyNumber(text: string): boolean {
  const country = getDefaultPhoneCountry()
  const numbers = country === 'GB' ? '999|112' : '911'
  return new RegExp(`^\\+?9?(?:${CALLING_CODES[country]})?(?:${numbers})$`).test(toDialableNumber(text))
}

/** Formats a phone number, an extension or a star code. */
export function formatPhoneNumber(value: unknown): string {
  if (typeof value !== 'string') return ''
  const text = toAsciiDigits(value).trim()
  const digits = text.replace(/\D/g, '')
  if (/^[#*]/.test(text)) return text.charAt(0) + digits
  const isInternational = text.startsWith('+')
  // Extensions and short codes aren't formatted.
  if (digits === '' || (!isInternational && digits.length <= 6)) return digits
  const number = parsePhoneNumber(text, getDefaultPhoneCountry())
  const formatted = number && (isInternational ? formatInternational(number) : formatNational(number, digits))
  if (formatted && (!isInternational || number.isPossible())) return formatted
  // The digits of a note must not look like those of the number.
  const dialable = toDialableNumber(text)
  const hasNote = dialable.replace(/\D/g, '') !== digits
  return hasNote ? formatPhoneNumber(dialable) : (formatted ?? groupDigits(digits, isInternational))
}

/** Formats a phone number, without the country code if it belongs to the user's country. */
export function formatPhoneNumberLocal(text: string): string {
  const trimmed = toAsciiDigits(text).trim()
  const number = trimmed.startsWith('+') ? parsePhoneNumber(trimmed) : undefined
  return formatPhoneNumber(number && isDomestic(number) ? number.formatNational() : text)
}

/** Formats the remote party of a conversation. A sender name that isn't a number stays unchanged. */
export function formatNationalPhoneNumber(text: string): string {
  const format = getDefaultPhoneCountry() === 'GB' ? formatPhoneNumber : formatPhoneNumberLocal
  return format(text) || text
}

interface CallParty {
  phone_number?: { number: string } | null
  /** The number as the service formats it. */
  formatted?: string | null
}

/** Formats the number of a party in a call record. The service may have formatted it without its country code. */
export function formatPartyNumber({ phone_number, formatted }: CallParty): string {
  const number = phone_number?.number ?? ''
  const isMisleading = number.startsWith('+') && number !== toE164PhoneNumber(formatted ?? '')
  return isMisleading || !formatted ? formatPhoneNumber(number) : formatted
}

/** Returns null if the text has no complete phone number. */
export function toE164PhoneNumber(text: string): string | null {
  const dialable = toDialableNumber(text)
  // Without a leading 0, British digits are a local number or a code.
  const isComplete = getDefaultPhoneCountry() === 'GB' ? /^[+0]/.test(dialable) : !dialable.includes('*')
  const number = isComplete ? parsePhoneNumber(dialable, getDefaultPhoneCountry()) : undefined
  return number?.isPossible() ? number.number : null
}

/**
 * Returns whether a comma, semicolon or slash separates two complete phone numbers. `toDialableNumber` would ignore the
 * second one.
 */
export function hasSeveralPhoneNumbers(text: string): boolean {
  return text.split(/[,;/]/).filter(part => toE164PhoneNumber(part) !== null).length > 1
}

/** Returns whether two texts mean the same phone number, extension or code. */
export function isSamePhoneNumber(text: string, otherText: string): boolean {
  const [number, otherNumber] = [text, otherText].map(
    entry => toE164PhoneNumber(entry) ?? toDialableNumber(entry),
  )
  return number === otherNumber
}

/** Returns whether an E.164 number fits the numbering plan of its country. */
export function isValidE164Number(number: string): boolean {
  return parsePhoneNumber(number)?.isValid() ?? false
}

/** A number without a note. A separator at the end may belong to what the user types next. */
const PLAIN_NUMBER = /^[+*]?[\d ().‐-―−-]{0,40}\d$/

/**
 * Formats a number while the user types it. Only the separators change, so that the number stays the same while the user
 * goes on typing. Texts with a note stay as typed.
 */
export function formatPhoneNumberInput(text: string): string {
  const number = toAsciiDigits(text).replace(/^[^\d+*#(]+/, '')
  if (!/\d/.test(number)) return number
  if (!PLAIN_NUMBER.test(number)) return text
  const formatted = formatTypedDigits(number.replace(/[^\d+*]/g, ''))
  const isSameNumber =
    getTypedDigits(formatted) === getTypedDigits(number) && isSamePhoneNumber(formatted, number)
  return isSameNumber && canReplaceSeparators(number, formatted) ? formatted : number
}

function formatTypedDigits(characters: string): string {
  const formatted = formatPhoneNumber(characters)
  if (getDefaultPhoneCountry() === 'GB' || formatted.startsWith('+')) return formatted
  // North American area codes start with 2 to 9.
  if (characters.startsWith('0')) return characters
  return /^1\d{6}/.test(characters) ? `1 ${formatPhoneNumber(characters.slice(1))}` : formatted
}

/** Returns the digits as typed, but with a plus in place of an exit code. */
function getTypedDigits(text: string): string {
  const exitCode = new RegExp(`^${EXIT_CODES[getDefaultPhoneCountry()]}`)
  return text.replace(/[^\d+*]/g, '').replace(exitCode, '+')
}

/**
 * Returns whether the formatted number may replace the typed one. A separator that the user typed may be the end of the
 * number, so it must not disappear.
 */
function canReplaceSeparators(typed: string, formatted: string): boolean {
  const separators = formatted.replace(/\d/g, '')
  // The field has inserted these separators, and must move them after a change. Blanks may be those of the user.
  if (separators === typed.replace(/\d/g, '') && /\S/.test(separators)) return true
  const groups = getGroupPositions(formatted)
  return (
    groups.length > 1 &&
    getGroupPositions(typed).every((position, index) => index === 0 || groups.includes(position))
  )
}

/** Returns for each group of digits how many digits there are from its start to the end of the text. */
function getGroupPositions(text: string): number[] {
  return [...text.matchAll(/(?<!\d)\d/g)].map(({ index }) => text.slice(index).replace(/\D/g, '').length)
}

function isDomestic({ countryCallingCode }: PhoneNumber): boolean {
  return countryCallingCode === CALLING_CODES[getDefaultPhoneCountry()]
}

function formatInternational(number: PhoneNumber): string {
  const national = String(number.nationalNumber)
  return number.countryCallingCode === '1' && national.length === 10
    ? `+1 ${groupTenDigits(national)}`
    : number.formatInternational()
}

function formatNational(number: PhoneNumber, digits: string): string | undefined {
  const national = number.formatNational()
  if (number.isValid()) return isDomestic(number) ? national : formatInternational(number)
  if (!number.isPossible()) return undefined
  const isNorthAmerican = number.countryCallingCode === '1' && number.nationalNumber.length === 10
  if (isNorthAmerican) return groupTenDigits(String(number.nationalNumber))
  return national.replace(/\D/g, '') === digits ? national : undefined
}

/** Formats numbers that fit no numbering plan. */
function groupDigits(digits: string, isInternational: boolean): string {
  if (getDefaultPhoneCountry() !== 'GB') {
    if (digits.length === 7) return `${digits.slice(0, 3)}-${digits.slice(3)}`
    if (digits.length >= 8 && digits.length <= 10) return groupTenDigits(digits)
    if (digits.length === 11 && digits.startsWith('1')) return groupTenDigits(digits.slice(1))
  }
  return isInternational ? `+${digits}` : digits
}

function groupTenDigits(digits: string): string {
  return `(${digits.slice(0, 3)}) ${digits.slice(3, 6)}-${digits.slice(6)}`
}
