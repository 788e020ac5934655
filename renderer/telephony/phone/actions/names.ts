// Finds the names of extensions and parking lots on the PBX.
import { getCachedPbxLines } from '@/core/records/extensions'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import { getTrackedLinesAndLots } from '@/core/settings/tracked-lines-and-lots'

const MAX_EXTENSION_LENGTH = 5

export function findLineOrLotName(number: string): string | undefined {
  return number.length <= MAX_EXTENSION_LENGTH
    ? (findLineName(number) ?? findTrackedParkingLotLabel(number))
    : undefined
}

/** Returns the name of a line of the current PBX, if the lines are in the cache. */
export function findLineName(number: string): string | undefined {
  const extensions = getCachedPbxLines(getCurrentPbxId() ?? 0)
  return extensions.find(extension => String(extension.number) === number)?.name
}

/** Returns whether the number belongs to a parking lot that the user tracks. */
export function isTrackedParkingLot(number: string): boolean {
  return findTrackedParkingLotLabel(number) !== undefined && !findLineName(number)
}

/** Returns the label of a parking lot that the user tracks. */
export function findTrackedParkingLotLabel(number: string): string | undefined {
  return getTrackedLinesAndLots(getCurrentPbxId()).parkingLots.find(lot => lot.targetNumber === number)?.label
}
