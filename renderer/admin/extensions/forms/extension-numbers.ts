// Which numbers an extension may have, and which one a new one is proposed.
const SERVICE_CODES = [211, 311, 411, 511, 611, 711, 811, 911, 933]
const UK_EMERGENCY = [112, 999]
/** Codes of the network, and the places where calls are parked. */
const RESERVED = /^([2-9]11|933|59\d{2,})$/
const LOWEST = 100
const HIGHEST = 99_999

export function isReservedNumber(number: string, { isInUk }: { isInUk: boolean }): boolean {
  const wanted = number.trim()
  return RESERVED.test(wanted) || (isInUk && UK_EMERGENCY.includes(Number.parseInt(wanted, 10)))
}

interface Numbers {
  /** Of the extensions of its type … */
  ofType: readonly string[]
  /** … and of every extension of the PBX. */
  all: readonly string[]
  /** The first one of its type. */
  start: number
  isInUk: boolean
}

/** The next one after the highest of its type. */
export function proposeNumber({ ofType, all, start, isInUk }: Numbers): string {
  const used = new Set([...toWholeNumbers(all), ...SERVICE_CODES, ...(isInUk ? UK_EMERGENCY : [])])
  const highest = toWholeNumbers(ofType).reduce((one, other) => Math.max(one, other), 0)
  let next = Math.max(LOWEST, highest > 0 ? highest + 1 : start)
  while (used.has(next) && next < HIGHEST) next++
  return String(Math.min(next, HIGHEST))
}

function toWholeNumbers(numbers: readonly string[]): number[] {
  return numbers.map(number => Number.parseInt(number, 10)).filter(Number.isFinite)
}
