// The parking lots and lines of colleagues that the user tracks on the web phone, stored for each PBX.
import { getDefaultStore } from 'jotai'
import { useEffect } from 'react'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { doubleEncodedMapJsonFormat } from '@/core/storage/map-json'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import {
  createStoredListParser,
  createStoredMapParser,
  createStoredObjectParser,
  parseStoredNumber,
  parseStoredString,
} from '@/core/storage/stored-value-parsers'
import type { ParkingLot } from '../../../bridge/shared-variables'

interface TrackedExtension {
  id: number
  name: string
  number?: string
  uuid?: string
}

interface TrackedLinesAndLots {
  parkingLots: ParkingLot[]
  extensions: TrackedExtension[]
}

/**
 * Applies to a PBX without an entry, whereas `NO_SETTINGS` stands for having no PBX at all.
 */
const DEFAULT_SETTINGS: TrackedLinesAndLots = {
  parkingLots: [
    { id: 1, label: 'Parking 1', defaultLabel: 'Parking 1', targetNumber: '5901' },
    { id: 2, label: 'Parking 2', defaultLabel: 'Parking 2', targetNumber: '5902' },
  ],
  extensions: [],
}
const NO_SETTINGS: TrackedLinesAndLots = { parkingLots: [], extensions: [] }

const parseParkingLots = createStoredListParser(
  createStoredObjectParser<ParkingLot>({
    id: parseStoredNumber,
    label: parseStoredString,
    targetNumber: parseStoredString,
  }),
)
const parseExtensions = createStoredListParser(
  createStoredObjectParser<TrackedExtension>({ id: parseStoredNumber, name: parseStoredString }),
)
const parseLinesAndLots = createStoredObjectParser<TrackedLinesAndLots>({
  parkingLots: parseParkingLots,
  // A list of lines that can't be parsed becomes empty, so that it doesn't cost the user the
  // parking lots. The lots have no such fallback.
  extensions: stored => parseExtensions(stored) ?? [],
})

/** The tracked parking lots and lines by PBX id, for code outside of components. */
export const trackedLinesAndLotsByPbxAtom = createStoredAtom<ReadonlyMap<number, TrackedLinesAndLots>>(
  StorageKey.PbxAppSettings,
  new Map(),
  createStoredMapParser(parseLinesAndLots),
  { format: doubleEncodedMapJsonFormat },
)

/** Returns what the user tracks on this PBX. Stores the default parking lots if nothing is stored yet. */
export function useTrackedLinesAndLots(pbxId: number | undefined): TrackedLinesAndLots {
  // Without a PBX this counts as stored, so the effect has nothing to write.
  const isStored = useAtomSlice(trackedLinesAndLotsByPbxAtom, all => pbxId === undefined || all.has(pbxId))
  useEffect(() => {
    // The unchanged update still writes, because `changeLinesAndLots` starts from the defaults
    // when there is no entry. Afterwards `isStored` is true and the effect rests. Until then, the
    // value returned below is already the same defaults.
    if (!isStored) changeLinesAndLots(pbxId, settings => settings)
  }, [isStored, pbxId])
  return useAtomSlice(trackedLinesAndLotsByPbxAtom, all =>
    pbxId === undefined ? NO_SETTINGS : getSettings(all, pbxId),
  )
}

/**
 * Unlike the hook, this only reads and doesn't store the defaults.
 */
export function getTrackedLinesAndLots(pbxId: number | undefined): TrackedLinesAndLots {
  return pbxId === undefined
    ? NO_SETTINGS
    : getSettings(getDefaultStore().get(trackedLinesAndLotsByPbxAtom), pbxId)
}

/** Returns functions that add and remove tracked parking lots and lines. Without `pbxId`, they do nothing. */
export function createTrackedLinesAndLotsActions(pbxId: number | undefined) {
  // Merges the returned fields into the settings as they are at the time of the call, not of the
  // render, so two additions in a row are both kept.
  const change = (fields: (settings: TrackedLinesAndLots) => Partial<TrackedLinesAndLots>) =>
    changeLinesAndLots(pbxId, settings => ({ ...settings, ...fields(settings) }))
  return {
    // An id that is already tracked is added again, while removal drops all entries with that id.
    addParkingLot: (lot: ParkingLot) =>
      change(({ parkingLots }) => ({ parkingLots: sortBy('label', [...parkingLots, lot]) })),
    removeParkingLot: (id: number) =>
      change(({ parkingLots }) => ({ parkingLots: parkingLots.filter(lot => lot.id !== id) })),
    addTrackedExtension: (extension: TrackedExtension) =>
      change(({ extensions }) => ({ extensions: sortBy('name', [...extensions, extension]) })),
    removeTrackedExtension: (id: number) =>
      change(({ extensions }) => ({ extensions: extensions.filter(extension => extension.id !== id) })),
  }
}

/** Updates the names and numbers of tracked lines. An outdated number could call the wrong person. */
export function updateTrackedLineDetails(
  pbxId: number | undefined,
  lines: readonly { id: number; name: string; number: string }[],
): void {
  // Returns the same object if nothing changed, which the check below relies on. A tracked line
  // that is missing from `lines` stays as it is. One stored without a number gets a new object
  // with, for example, '1001'.
  const updateExtension = (tracked: TrackedExtension) => {
    const line = lines.find(({ id }) => id === tracked.id)
    const isSame = !line || (line.name === tracked.name && line.number === tracked.number)
    return isSame ? tracked : { ...tracked, name: line.name, number: line.number }
  }
  // Avoids a write and new renders when all details are current. Also returns here without a PBX,
  // since the list is then empty.
  if (getTrackedLinesAndLots(pbxId).extensions.every(tracked => updateExtension(tracked) === tracked)) return
  changeLinesAndLots(pbxId, settings => ({
    ...settings,
    extensions: sortBy('name', settings.extensions.map(updateExtension)),
  }))
}

/**
 * The only place that writes the atom. It copies the map, as the atom's current value must not be
 * modified, and leaves other PBXs untouched.
 */
function changeLinesAndLots(
  pbxId: number | undefined,
  update: (settings: TrackedLinesAndLots) => TrackedLinesAndLots,
): void {
  if (pbxId === undefined) return
  getDefaultStore().set(trackedLinesAndLotsByPbxAtom, all =>
    new Map(all).set(pbxId, update(getSettings(all, pbxId))),
  )
}

/**
 * Only a missing entry yields the defaults. Stored empty lists stay empty, so parking lots that
 * the user removed don't come back.
 */
function getSettings(all: ReadonlyMap<number, TrackedLinesAndLots>, pbxId: number): TrackedLinesAndLots {
  return all.get(pbxId) ?? DEFAULT_SETTINGS
}

/**
 * Sorts in place and returns the same array, so callers must pass a new one, never the stored
 * list. The order is that of text: 'Parking 10' comes before 'Parking 2'.
 */
function sortBy<Field extends string, Entry extends Record<Field, string>>(
  field: Field,
  entries: Entry[],
): Entry[] {
  return entries.sort((left, right) => left[field].localeCompare(right[field]))
}
