// Formats and parses phone numbers. This module includes the numbering plans of all countries. Because of its size,
// pages before the sign-in must not import it.
import parsePhoneNumber, { type PhoneNumber } from 'libphonenumber-js/min'
import { getApiEnvironment, getRegionForEnvironment } from '../platform/environment'
import { toAsciiDigits } from './digits'

/** Returns the country whose numbers are shown without a country code. */
export function getDefaultPhoneCountry(): 'GB' | 'US' {
  return getRegionForEnvironment(getApiEnvironment()).abbreviation === 'UK' ? 'GB' : 'US'
}

/**
 * Returns whether a number in any format is an emergency number in the user's region. A PBX may connect "+911" and
 * "+1911" like "911".
 */
export function isEmergencyNumber(text: string): boolean {
  const [countryCode, emergencyNumbers] =
    getDefaultPhoneCountry() === 'GB' ? ['44', ['999', '112']] : ['1', ['911']]
  const dialed = toDialableNumber(text)
  return emergencyNumbers.some(number => [number, `+${number}`, `+${countryCode}${number}`].includes(dialed))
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
  return formatted || groupDigits(digits, isInternational)
}

/** Formats a phone number, without the country code if it belongs to the user's country. */
export function formatPhoneNumberLocal(text: string): string {
  const trimmed = toAsciiDigits(text).trim()
  const number = trimmed.startsWith('+') ? parsePhoneNumber(trimmed) : undefined
  const isNational = number?.countryCallingCode === (getDefaultPhoneCountry() === 'GB' ? '44' : '1')
  return formatPhoneNumber(number && isNational ? number.formatNational() : text)
}

/** Formats the remote party of a conversation. A sender name that isn't a number stays unchanged. */
export function formatNationalPhoneNumber(text: string): string {
  const format = getDefaultPhoneCountry() === 'GB' ? formatPhoneNumber : formatPhoneNumberLocal
  return format(text) || text
}

/** Returns null if the text can't be a phone number. */
export function toE164PhoneNumber(text: string): string | null {
  const number = parsePhoneNumber(toAsciiDigits(text).trim(), getDefaultPhoneCountry())
  return number?.isPossible() ? number.number : null
}

/** Returns whether an E.164 number fits the numbering plan of its country. */
export function isValidE164Number(number: string): boolean {
  return parsePhoneNumber(number)?.isValid() ?? false
}

/**
 * Returns the digits of a number, with the `*` or `+` if the number starts with one. Removes the country code 1 if it
 * has no `+`.
 */
export function sanitizePhoneNumber(typed: string): string {
  const text = toAsciiDigits(typed)
  const digits = text.replace(/\D/g, '')
  if (text.startsWith('*')) return `*${digits}`
  if (text.trim().startsWith('+')) return `+${digits}`
  return digits.length === 11 && digits.startsWith('1') ? digits.slice(1) : digits
}

/** Matches an extension after a complete number: "x12", "ext. 12", "#12", or "12" after a comma (a dialing pause). */
const TRAILING_EXTENSION = /^((?:\D*\d){7,}?[^\dx#]*?)e?[x#]\D*\d.*$|^((?:\D*\d){10,}?),.*$/is

/** Removes the extension after a complete number, which can't be dialed with it. */
export function removeExtension(text: string): string {
  return toAsciiDigits(text).replace(TRAILING_EXTENSION, '$1$2')
}

/** Returns the characters to dial for a typed or formatted number, or an empty string if it has no digits. */
export function toDialableNumber(text: string): string {
  const number = sanitizePhoneNumber(removeExtension(text))
  return /\d/.test(number) ? number : ''
}

/**
 * Cleans up a number while the user types. Keeps a leading `+` or `*`. An extension stays as typed, so that its digits
 * are not added to the number.
 */
export function sanitizePhoneNumberInput(text: string): string {
  return isExtensionStarted(text) ? text : sanitizePhoneNumber(text)
}

/** Formats a number to dial while the user types it. */
export function formatPhoneNumberInput(text: string): string {
  if (isExtensionStarted(text)) return text
  const number = sanitizePhoneNumber(text)
  // `formatPhoneNumber` returns nothing for a lone plus, which is the start of an international number.
  return formatPhoneNumber(number) || number
}

/** Returns whether a digit that is typed next belongs to an extension. */
function isExtensionStarted(text: string): boolean {
  const withNextDigit = `${toAsciiDigits(text)}0`
  return removeExtension(withNextDigit) !== withNextDigit
}

function formatInternational(number: PhoneNumber): string {
  const national = String(number.nationalNumber)
  return number.countryCallingCode === '1' && national.length === 10
    ? `+1 ${groupTenDigits(national)}`
    : number.formatInternational()
}

function formatNational(number: PhoneNumber, digits: string): string | undefined {
  const national = number.formatNational()
  if (number.isValid()) return national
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
