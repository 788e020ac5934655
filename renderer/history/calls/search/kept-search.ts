// The last search outlives the page: whoever comes back to the calls finds it again.
import { readLocalStorageValue, writeLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { asText } from '@/core/storage/stored-shapes'

/** Stands behind the search: its people mean nothing on another PBX. */
const PBX = 'of_pbx'

export function readKeptSearch(pbxId: number | undefined): string {
  const params = new URLSearchParams(readLocalStorageValue(StorageKey.CallsPageSearchParams, '', asText))
  const keptPbxId = params.get(PBX)
  params.delete(PBX)
  // Older versions have kept it without its PBX.
  return keptPbxId === null || keptPbxId === String(pbxId) ? params.toString() : ''
}

export function keepSearch(pbxId: number, search: string): void {
  const params = new URLSearchParams(search)
  if (params.size > 0) params.set(PBX, String(pbxId))
  writeLocalStorageValue(StorageKey.CallsPageSearchParams, params.toString())
}
