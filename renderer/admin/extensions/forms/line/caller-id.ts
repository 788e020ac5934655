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

/** Returns the value of the option for the stored caller ID, else for that of the PBX, else of the first option. */
export function getInitialCallerId(
  options: readonly CallerIdOption[],
  stored: string,
  pbxCallerId: string | null | undefined,
): string {
  const option =
    findCallerIdOption(options, stored) ?? findCallerIdOption(options, pbxCallerId ?? '') ?? options[0]
  return option?.value ?? ''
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
