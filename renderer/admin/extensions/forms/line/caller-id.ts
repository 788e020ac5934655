// The caller ID of a line's outgoing calls.
import type { PhoneNumber } from '@/core/service/phone-numbers'

export interface CallerIdOption {
  value: string
  content: string
}

export function getCallerIdOptions(
  numbers: readonly Pick<PhoneNumber, 'name' | 'number'>[],
  unnamed: string,
): CallerIdOption[] {
  return numbers
    .filter(({ number }) => number)
    .map(({ name, number }) => ({
      value: toCallerId(number),
      content: `${name || unnamed} - ${number}`,
    }))
}

/** Returns the number as the service stores it. North American numbers have no country code. */
function toCallerId(number: string): string {
  const digits = toDigits(number)
  return digits.length === 11 && digits.startsWith('1') ? digits.slice(1) : number
}

/**
 * Returns the value of the option for the stored caller ID, or else for that of the PBX. A new line, whose `stored` is
 * `undefined`, gets the first option if the PBX has none.
 */
export function getInitialCallerId(
  options: readonly CallerIdOption[],
  stored: string | undefined,
  pbxCallerId: string | null | undefined,
): string {
  const option = findCallerIdOption(options, stored ?? '') ?? findCallerIdOption(options, pbxCallerId ?? '')
  return (option ?? (stored === undefined ? options[0] : undefined))?.value ?? ''
}

export function findCallerIdOption(
  options: readonly CallerIdOption[],
  number: string,
): CallerIdOption | undefined {
  return (
    options.find(({ value }) => value === number) ?? options.find(({ value }) => isSameNumber(value, number))
  )
}

function isSameNumber(number: string, otherNumber: string): boolean {
  const [digits, otherDigits] = [toDigits(number), toDigits(otherNumber)]
  return digits !== '' && otherDigits !== '' && (digits.endsWith(otherDigits) || otherDigits.endsWith(digits))
}

function toDigits(number: string): string {
  return number.replace(/\D/g, '')
}
