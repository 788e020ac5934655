// The slots where calls can be parked: 5901 to 5999, then 59100 to 59999.

const SLOTS: readonly number[] = [...count(5901, 5999), ...count(59_100, 59_999)]
const KNOWN = new Set(SLOTS)

/** The slots with the lot numbers that users see, counting from 1. */
export const PARKING_LOTS = SLOTS.map(slot => ({ slot, lot: toLot(slot) }))

export function isParkingSlot(value: string): boolean {
  return KNOWN.has(Number(value.trim() || Number.NaN))
}

/** Returns the label of the key for a slot, such as "P1". */
export function formatParkingKeyLabel(slot: number): string {
  return `P${toLot(slot)}`
}

export function findFreeParkingSlot(taken: ReadonlySet<number>): number {
  return SLOTS.find(slot => !taken.has(slot)) ?? 5901
}

function toLot(slot: number): number {
  return slot - (slot <= 5999 ? 5900 : 59_000)
}

function count(from: number, to: number): number[] {
  return Array.from({ length: to - from + 1 }, (_, index) => from + index)
}
