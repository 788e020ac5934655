// Compares phone numbers in different formats, and determines which numbers can be blocked.
import { toDialableNumber, toE164PhoneNumber } from '@/core/formats/phone-numbers'

export interface BlockedNumberEntry {
  id: number
  /** In the format of `normalizeBlockedNumber`. */
  phoneNumber: string
}

const MIN_BLOCKABLE_LENGTH = 5

/** Returns the number in the format in which blocked numbers are stored and compared. */
export function normalizeBlockedNumber(text: string | null | undefined): string {
  const e164Number = toE164PhoneNumber(text ?? '')
  if (e164Number) return e164Number
  const number = toDialableNumber(text ?? '')
  const digits = number.replace(/\D/g, '')
  return number.startsWith('+') || /^[1-9]\d{7,19}$/.test(digits) ? `+${digits}` : digits
}

/** Returns whether at least one of the numbers can be blocked. Numbers with fewer than five digits can't. */
export function isBlockableNumber(numbers: string | readonly string[] | null | undefined): boolean {
  return [numbers ?? []]
    .flat()
    .some(number => normalizeBlockedNumber(number).replace(/\D/g, '').length >= MIN_BLOCKABLE_LENGTH)
}

const indexes = new WeakMap<readonly BlockedNumberEntry[], Map<string, BlockedNumberEntry>>()

/**
 * Finds a blocked number, independently of its format. Every row of a list calls this, so an index is created once
 * per list.
 */
export function findBlockedNumberEntry(
  blocked: readonly BlockedNumberEntry[] | undefined,
  number: string | null | undefined,
): BlockedNumberEntry | undefined {
  const normalizedNumber = normalizeBlockedNumber(number)
  if (!blocked || !normalizedNumber) return undefined
  const index = indexes.get(blocked) ?? new Map()
  if (!indexes.has(blocked)) {
    for (const entry of blocked) if (!index.has(entry.phoneNumber)) index.set(entry.phoneNumber, entry)
    indexes.set(blocked, index)
  }
  return index.get(normalizedNumber)
}
