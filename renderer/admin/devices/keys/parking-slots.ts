// The slots where calls can be parked: 5901 to 5999, then 59100 to 59999.

const SLOTS: readonly number[] = [...range(5901, 5999), ...range(59_100, 59_999)]
const VALID_SLOTS = new Set(SLOTS)

/** The slots with the lot numbers that users see, counting from 1. */
export const PARKING_LOTS = SLOTS.map(slot => ({ slot, lot: toLot(slot) }))

export function isParkingSlot(value: string): boolean {
  return VALID_SLOTS.has(Number(value.trim() || Number.NaN))
}

/** Returns the label of the key for a slot, such as "P1". */
export function formatParkingKeyLabel(slot: number): string {
  return `P${toLot(slot)}`
}

export function getFreeOrFirstParkingSlot(usedSlots: ReadonlySet<number>): number {
  return SLOTS.find(slot => !usedSlots.has(slot)) ?? 5901
}

function toLot(slot: number): number {
  return slot - (slot <= 5999 ? 5900 : 59_000)
}

function range(from: number, to: number): number[] {
  return Array.from({ length: to - from + 1 }, (_, index) => from + index)
}
