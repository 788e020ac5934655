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
  choices: readonly CallerIdOption[],
  stored: string,
  ofPbx: string | null | undefined,
): string {
  const found = findCallerIdOption(choices, stored) ?? findCallerIdOption(choices, ofPbx ?? '') ?? choices[0]
  return found?.value ?? ''
}

export function findCallerIdOption(
  choices: readonly CallerIdOption[],
  number: string,
): CallerIdOption | undefined {
  return (
    choices.find(({ value }) => value === number) ?? choices.find(({ value }) => isSameNumber(value, number))
  )
}

function isSameNumber(one: string, other: string): boolean {
  const [first, second] = [toDigits(one), toDigits(other)]
  return first !== '' && second !== '' && (first.endsWith(second) || second.endsWith(first))
}

function toDigits(number: string): string {
  return number.replace(/\D/g, '')
}
