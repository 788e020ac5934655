// The PBX that the user selected last. All tabs share it, so that the latest selection wins, not the slowest response.
import { readLocalStorageValue, writeLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredObjectParser, parseStoredNumber } from '@/core/storage/stored-value-parsers'

const parseSelection = createStoredObjectParser<{ pbxId: number }>({ pbxId: parseStoredNumber })

/** The selection of this tab if local storage was too full to store it. */
let unstoredPbxId: number | undefined

export function loadSelectedPbxId(): number | undefined {
  return unstoredPbxId ?? readLocalStorageValue(StorageKey.PbxChoice, undefined, parseSelection)?.pbxId
}

export function storeSelectedPbxId(pbxId: number): void {
  unstoredPbxId = writeLocalStorageValue(StorageKey.PbxChoice, { pbxId }) ? undefined : pbxId
}

export function clearStoredPbxSelection(): void {
  unstoredPbxId = undefined
  localStorage.removeItem(StorageKey.PbxChoice)
}
