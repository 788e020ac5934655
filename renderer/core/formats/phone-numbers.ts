// Phone numbers as people read, type and dial them. Brings the numbering plans of the whole world along:
// nothing that is shown before sign-in imports it.
import parsePhoneNumber, { type PhoneNumber } from 'libphonenumber-js/min'
import { getApiEnvironment, getDataRegion } from '../platform/environment'
import { toAsciiDigits } from './digits'

/** Whose numbers are written without a country code. @public */
export function getDefaultPhoneCountry(): 'GB' | 'US' {
  return getDataRegion(getApiEnvironment()).abbreviation === 'UK' ? 'GB' : 'US'
}

/** Returns whether this number, however it is written, calls the emergency services of the user's region. */
export function isEmergencyNumber(text: string): boolean {
  const emergencyNumbers = getDefaultPhoneCountry() === 'GB' ? ['999', '112'] : ['911']
  return emergencyNumbers.includes(toDialableNumber(text))
}

/** How any number, extension or star code is shown. */
export function formatPhoneNumber(value: unknown): string {
  if (typeof value !== 'string') return ''
  const text = toAsciiDigits(value).trim()
  const digits = text.replace(/\D/g, '')
  if (/^[#*]/.test(text)) return text.charAt(0) + digits
  const isInternational = text.startsWith('+')
  // Extensions and short codes.
  if (digits === '' || (!isInternational && digits.length <= 6)) return digits
  const number = parsePhoneNumber(text, getDefaultPhoneCountry())
  const formatted = number && (isInternational ? formatInternational(number) : formatNational(number, digits))
  return formatted || groupDigits(digits, isInternational)
}

/** Numbers of the own country lose their country code. */
export function formatPhoneNumberLocal(text: string): string {
  const trimmed = toAsciiDigits(text).trim()
  const number = trimmed.startsWith('+') ? parsePhoneNumber(trimmed) : undefined
  const isOwn = number?.countryCallingCode === (getDefaultPhoneCountry() === 'GB' ? '44' : '1')
  return formatPhoneNumber(number && isOwn ? number.formatNational() : text)
}

/** The other side of a conversation; a sender that is no number keeps its name. */
export function formatNationalPhoneNumber(text: string): string {
  const format = getDefaultPhoneCountry() === 'GB' ? formatPhoneNumber : formatPhoneNumberLocal
  return format(text) || text
}

/** Nothing for what cannot be a number. */
export function toE164PhoneNumber(text: string): string | null {
  const number = parsePhoneNumber(toAsciiDigits(text).trim(), getDefaultPhoneCountry())
  return number?.isPossible() ? number.number : null
}

/** Returns whether the numbering plan of its country can contain this E.164 number. */
export function isValidPhoneNumber(number: string): boolean {
  return parsePhoneNumber(number)?.isValid() ?? false
}

/** The digits that identify a number, with the star or plus that they need. */
export function sanitizePhoneNumber(typed: string): string {
  const text = toAsciiDigits(typed)
  const digits = text.replace(/\D/g, '')
  if (text.startsWith('*')) return `*${digits}`
  if (text.trim().startsWith('+')) return `+${digits}`
  return digits.length === 11 && digits.startsWith('1') ? digits.slice(1) : digits
}

/** An extension behind a full number: "x12", "ext. 12", "#12", or "12" after the comma that lets a phone pause. */
const INNER_EXTENSION = /^((?:\D*\d){7,}?[^\dx#]*)[x#]\D*\d.*$|^((?:\D*\d){10,}?),.*$/is

/** Returns what is dialed for a typed or shown number, or an empty string if there is nothing to dial. */
export function toDialableNumber(text: string): string {
  const number = sanitizeTypedNumber(text)
  return /\d/.test(number) ? number : ''
}

/** Returns what a field keeps of a number while the user types: a first `+` or `*` stays, an extension doesn't. */
export function sanitizeTypedNumber(text: string): string {
  return sanitizePhoneNumber(toAsciiDigits(text).replace(INNER_EXTENSION, '$1$2'))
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

/** For what no numbering plan knows. */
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
