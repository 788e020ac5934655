// The PBX that the user selected last. All tabs share it, so that the latest selection wins, not the slowest response.
import { readLocalStorageValue, writeLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredObjectParser, parseStoredNumber } from '@/core/storage/stored-value-parsers'

interface StoredPbxSelection {
  pbxId: number
  /** In milliseconds since 1970. */
  chosenAt: number
}

const parseSelection = createStoredObjectParser<StoredPbxSelection>({
  pbxId: parseStoredNumber,
  chosenAt: parseStoredNumber,
})

/** The selection of this tab if local storage was too full to store it. */
let unstoredSelection: StoredPbxSelection | undefined

export function loadPbxSelection(): StoredPbxSelection | undefined {
  return (
    unstoredSelection ??
    readLocalStorageValue<StoredPbxSelection | undefined>(StorageKey.PbxChoice, undefined, parseSelection)
  )
}

export function storePbxSelection(selection: StoredPbxSelection): void {
  unstoredSelection = writeLocalStorageValue(StorageKey.PbxChoice, selection) ? undefined : selection
}

export function clearStoredPbxSelection(): void {
  unstoredSelection = undefined
  localStorage.removeItem(StorageKey.PbxChoice)
}

/** Returns whether no tab has stored another selection since this one was loaded or stored. */
export function isLatestPbxSelection(selection: StoredPbxSelection | undefined): boolean {
  const latest = loadPbxSelection()
  return latest?.pbxId === selection?.pbxId && latest?.chosenAt === selection?.chosenAt
}
