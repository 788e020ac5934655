// The numbers that extensions cannot have, and the number that is proposed for a new extension.
const SERVICE_CODES = [211, 311, 411, 511, 611, 711, 811, 911, 933]
const UK_EMERGENCY = [112, 999]
/** Service codes of the phone network, and the slots where calls are parked. */
const RESERVED = /^([2-9]11|933|59\d{2,})$/
const MIN_NUMBER = 100
const MAX_NUMBER = 99_999

export function isReservedNumber(number: string, { isInUk }: { isInUk: boolean }): boolean {
  const trimmedNumber = number.trim()
  return RESERVED.test(trimmedNumber) || (isInUk && UK_EMERGENCY.includes(Number.parseInt(trimmedNumber, 10)))
}

interface ProposalContext {
  /** The numbers of the extensions of the same type. */
  sameTypeNumbers: readonly string[]
  /** The numbers of all extensions of the PBX. */
  allNumbers: readonly string[]
  /** The number for the first extension of this type. */
  firstNumber: number
  isInUk: boolean
}

/** Returns the next free number after the highest one of the same type, or from `firstNumber` on if there is none. */
export function proposeExtensionNumber({
  sameTypeNumbers,
  allNumbers,
  firstNumber,
  isInUk,
}: ProposalContext): string {
  const used = new Set([...toWholeNumbers(allNumbers), ...SERVICE_CODES, ...(isInUk ? UK_EMERGENCY : [])])
  const highest = toWholeNumbers(sameTypeNumbers).reduce(
    (highestNumber, number) => Math.max(highestNumber, number),
    0,
  )
  let next = Math.max(MIN_NUMBER, highest > 0 ? highest + 1 : firstNumber)
  while (used.has(next) && next < MAX_NUMBER) next++
  return String(Math.min(next, MAX_NUMBER))
}

function toWholeNumbers(numbers: readonly string[]): number[] {
  return numbers.map(number => Number.parseInt(number, 10)).filter(Number.isFinite)
}
