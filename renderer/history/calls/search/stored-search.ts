// The last search is stored, so that users find it again when they return to the calls.
import { readLocalStorageValue, writeLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { parseStoredString } from '@/core/storage/stored-value-parsers'

/** The parameter with the PBX of the stored search, which may filter by users of that PBX. */
const PBX_PARAMETER = 'of_pbx'

export function loadCallSearch(pbxId: number | undefined): string {
  const params = new URLSearchParams(
    readLocalStorageValue(StorageKey.CallsPageSearchParams, '', parseStoredString),
  )
  const storedPbxId = params.get(PBX_PARAMETER)
  params.delete(PBX_PARAMETER)
  // Older versions stored the search without its PBX.
  return storedPbxId === null || storedPbxId === String(pbxId) ? params.toString() : ''
}

/** Stores the search and the filters. `search` is the query string of the page. */
export function storeCallSearch(pbxId: number, search: string): void {
  const params = new URLSearchParams(search)
  if (params.size > 0) params.set(PBX_PARAMETER, String(pbxId))
  writeLocalStorageValue(StorageKey.CallsPageSearchParams, params.toString())
}
