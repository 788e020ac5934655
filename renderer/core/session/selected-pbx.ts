// The PBX that the user selected last. All tabs share it, so that the latest selection wins, not the slowest response.
import { readLocalStorageValue, writeLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { parseStoredNumber, parseStoredObject } from '@/core/storage/stored-value-parsers'

interface PbxChoice {
  pbxId: number
  /** In milliseconds since 1970. */
  chosenAt: number
}

const asPbxChoice = parseStoredObject<PbxChoice>({ pbxId: parseStoredNumber, chosenAt: parseStoredNumber })

/** The selection of this tab if local storage was too full to store it. */
let unstoredChoice: PbxChoice | undefined

export function loadSelectedPbx(): PbxChoice | undefined {
  return (
    unstoredChoice ??
    readLocalStorageValue<PbxChoice | undefined>(StorageKey.PbxChoice, undefined, asPbxChoice)
  )
}

export function storeSelectedPbx(choice: PbxChoice): void {
  unstoredChoice = writeLocalStorageValue(StorageKey.PbxChoice, choice) ? undefined : choice
}

export function clearStoredSelectedPbx(): void {
  unstoredChoice = undefined
  localStorage.removeItem(StorageKey.PbxChoice)
}

/** Returns whether no tab has stored another selection since this one was loaded or stored. */
export function isLatestSelectedPbx(choice: PbxChoice | undefined): boolean {
  const latest = loadSelectedPbx()
  return latest?.pbxId === choice?.pbxId && latest?.chosenAt === choice?.chosenAt
}
