// The numbers that extensions cannot have, and the number that is proposed for a new extension.
const SERVICE_CODES = [211, 311, 411, 511, 611, 711, 811, 911, 933]
const UK_EMERGENCY = [112, 999]
/** Service codes of the phone network, and the slots where calls are parked. */
const RESERVED = /^([2-9]11|933|59\d{2,})$/
const LOWEST = 100
const HIGHEST = 99_999

export function isReservedNumber(number: string, { isInUk }: { isInUk: boolean }): boolean {
  const wanted = number.trim()
  return RESERVED.test(wanted) || (isInUk && UK_EMERGENCY.includes(Number.parseInt(wanted, 10)))
}

interface Numbers {
  /** The numbers of the extensions of the same type. */
  ofType: readonly string[]
  /** The numbers of all extensions of the PBX. */
  all: readonly string[]
  /** The number for the first extension of this type. */
  start: number
  isInUk: boolean
}

/** Returns the next free number after the highest one of the same type. */
export function proposeExtensionNumber({ ofType, all, start, isInUk }: Numbers): string {
  const used = new Set([...toWholeNumbers(all), ...SERVICE_CODES, ...(isInUk ? UK_EMERGENCY : [])])
  const highest = toWholeNumbers(ofType).reduce((one, other) => Math.max(one, other), 0)
  let next = Math.max(LOWEST, highest > 0 ? highest + 1 : start)
  while (used.has(next) && next < HIGHEST) next++
  return String(Math.min(next, HIGHEST))
}

function toWholeNumbers(numbers: readonly string[]): number[] {
  return numbers.map(number => Number.parseInt(number, 10)).filter(Number.isFinite)
}
