// Which written forms of a number are one and the same, and which numbers can be blocked.
import { toAsciiDigits } from '@/core/formats/digits'
import { toE164PhoneNumber } from '@/core/formats/phone-numbers'

export interface BlockedNumberEntry {
  id: number
  /** As `normalizeBlockedNumber` writes it. */
  phoneNumber: string
}

const LONGEST_EXTENSION = 6
const SHORTEST_BLOCKABLE = 5

/** The form in which numbers are kept and compared. */
export function normalizeBlockedNumber(text: string | null | undefined): string {
  const trimmed = toAsciiDigits(text ?? '').trim()
  const digits = trimmed.replace(/\D/g, '')
  const isInternational = trimmed.startsWith('+')
  if (!isInternational && digits.length <= LONGEST_EXTENSION) return digits
  const number = toE164PhoneNumber(trimmed)
  if (number) return number
  return isInternational || /^[1-9]\d{7,19}$/.test(digits) ? `+${digits}` : digits
}

/** Extensions are too short to be blocked. Of several numbers one that can be is enough. */
export function isBlockableNumber(numbers: string | readonly string[] | null | undefined): boolean {
  return [numbers ?? []]
    .flat()
    .some(number => normalizeBlockedNumber(number).replace(/\D/g, '').length >= SHORTEST_BLOCKABLE)
}

const indexes = new WeakMap<readonly BlockedNumberEntry[], Map<string, BlockedNumberEntry>>()

/** However the number is written. Every row of a list asks: the index is made once for each list. */
export function findBlockedNumberEntry(
  blocked: readonly BlockedNumberEntry[] | undefined,
  number: string | null | undefined,
): BlockedNumberEntry | undefined {
  const wanted = normalizeBlockedNumber(number)
  if (!blocked || !wanted) return undefined
  const index = indexes.get(blocked) ?? new Map()
  if (!indexes.has(blocked)) {
    for (const entry of blocked) if (!index.has(entry.phoneNumber)) index.set(entry.phoneNumber, entry)
    indexes.set(blocked, index)
  }
  return index.get(wanted)
}
