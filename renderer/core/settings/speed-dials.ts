import { getDefaultStore } from 'jotai'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { doubleEncodedMapJsonFormat } from '@/core/storage/map-json'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import {
  createStoredMapParser,
  createStoredObjectParser,
  createStoredRecordParser,
  parseStoredNumber,
  parseStoredString,
} from '@/core/storage/stored-value-parsers'

interface SpeedDial {
  id: number
  label: string
  number: string
}

type SpeedDials = ReadonlyMap<number, SpeedDial>

const NO_SPEED_DIALS: SpeedDials = new Map()

/** The speed dials by user id. */
const speedDialsAtom = createStoredAtom<Readonly<Record<string, SpeedDials>>>(
  StorageKey.SpeedDial,
  {},
  createStoredRecordParser(
    createStoredMapParser(
      createStoredObjectParser<SpeedDial>({
        id: parseStoredNumber,
        label: parseStoredString,
        number: parseStoredString,
      }),
    ),
  ),
  { format: doubleEncodedMapJsonFormat },
)

/** Returns the speed dials of the signed-in user, which are the same on all PBXs. */
export function useSpeedDials(): SpeedDials {
  const userId = useAtomSlice(userSessionDataAtom, session => session.sessionUser?.id)
  return (
    useAtomSlice(speedDialsAtom, all => (userId === undefined ? undefined : all[userId])) ?? NO_SPEED_DIALS
  )
}

/** Replaces the speed dial with the given id, or adds a new one if undefined. */
export function updateSpeedDial(label: string, number: string, id?: number): void {
  changeSpeedDials(speedDials => {
    const key = id ?? findFreeId(speedDials)
    return new Map(speedDials).set(key, { id: key, label, number })
  })
}

export function removeSpeedDial(id: number): void {
  changeSpeedDials(speedDials => new Map([...speedDials].filter(([key]) => key !== id)))
}

function changeSpeedDials(update: (speedDials: SpeedDials) => SpeedDials): void {
  const store = getDefaultStore()
  const userId = store.get(userSessionDataAtom).sessionUser?.id
  if (userId === undefined) return
  store.set(speedDialsAtom, all => ({ ...all, [userId]: update(all[userId] ?? NO_SPEED_DIALS) }))
}

/** Returns the current time as an id, or a higher number if another speed dial has that id. */
function findFreeId(speedDials: SpeedDials): number {
  let id = Date.now()
  while (speedDials.has(id)) id++
  return id
}
