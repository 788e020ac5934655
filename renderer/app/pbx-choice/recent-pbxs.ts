// Stores the PBXs that were selected last, separately for each user and environment.
import { getApiEnvironment } from '@/core/platform/environment'
import type { PbxSummary } from '@/core/service/pbxes'
import { getAuthState } from '@/core/session/auth-state'
import { decodeJwtUser } from '@/core/session/jwt'
import { readLocalStorageValue, writeLocalStorageValue } from '@/core/storage/local-storage'
import {
  createStoredListParser,
  createStoredObjectParser,
  parseStoredNumber,
  parseStoredString,
} from '@/core/storage/stored-value-parsers'

interface RecentPbx extends PbxSummary {
  /** In milliseconds since the epoch. */
  lastUsed: number
}

const STORAGE_KEY = 'recent-pbxs'
const MAX_ENTRIES = 10

const parseRecentPbxs = createStoredListParser(
  createStoredObjectParser<RecentPbx>({
    id: parseStoredNumber,
    name: parseStoredString,
    lastUsed: parseStoredNumber,
  }),
)

export function getRecentPbxs(): RecentPbx[] {
  // Older versions stored one list for all users.
  localStorage.removeItem(STORAGE_KEY)
  // Without a signed-in user there is no key, and the list is empty.
  const key = getStorageKey()
  const stored = key ? readLocalStorageValue(key, [], parseRecentPbxs) : []
  // The newest entry comes first. `recordRecentPbx` relies on this order when it cuts the list at
  // its end.
  return stored.sort((a, b) => b.lastUsed - a.lastUsed)
}

export function recordRecentPbx({ id, name }: PbxSummary): void {
  const key = getStorageKey()
  if (!key) return
  // Without the earlier entry of the same PBX, none appears twice, and a changed name replaces the
  // old one. If ten others remain, the new entry makes eleven, and the one used longest ago is
  // dropped.
  const others = getRecentPbxs().filter(pbx => pbx.id !== id)
  writeLocalStorageValue(key, [{ id, name, lastUsed: Date.now() }, ...others].slice(0, MAX_ENTRIES))
}

function getStorageKey(): string | undefined {
  // The key is built anew at each call, so a change of user or environment counts at once. User 1
  // in production gets `recent-pbxs:production:1`.
  const userId = decodeJwtUser(getAuthState().appSessionJwts?.access_token)?.id
  return userId === undefined ? undefined : `${STORAGE_KEY}:${getApiEnvironment()}:${userId}`
}
