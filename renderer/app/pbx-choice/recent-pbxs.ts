// Stores the PBXs that were selected last, separately for each user and environment.
import { getApiEnvironment } from '@/core/platform/environment'
import type { PbxSummary } from '@/core/service/pbxes'
import { getAuthState } from '@/core/session/auth-state'
import { decodeJwtUser } from '@/core/session/jwt'
import { readLocalStorageValue, writeLocalStorageValue } from '@/core/storage/local-storage'
import {
  parseStoredListOf,
  parseStoredNumber,
  parseStoredObject,
  parseStoredString,
} from '@/core/storage/stored-value-parsers'

interface RecentPbx extends PbxSummary {
  /** In milliseconds since the epoch. */
  lastUsed: number
}

const KEY = 'recent-pbxs'
const MOST_ENTRIES = 10

const asRecentPbxs = parseStoredListOf(
  parseStoredObject<RecentPbx>({
    id: parseStoredNumber,
    name: parseStoredString,
    lastUsed: parseStoredNumber,
  }),
)

export function getRecentPbxs(): RecentPbx[] {
  // Older versions stored one list for all users.
  localStorage.removeItem(KEY)
  const key = findKey()
  const stored = key ? readLocalStorageValue(key, [], asRecentPbxs) : []
  return stored.sort((a, b) => b.lastUsed - a.lastUsed)
}

export function recordRecentPbx({ id, name }: PbxSummary): void {
  const key = findKey()
  if (!key) return
  const others = getRecentPbxs().filter(pbx => pbx.id !== id)
  writeLocalStorageValue(key, [{ id, name, lastUsed: Date.now() }, ...others].slice(0, MOST_ENTRIES))
}

function findKey(): string | undefined {
  const userId = decodeJwtUser(getAuthState().appSessionJwts?.access_token)?.id
  return userId === undefined ? undefined : `${KEY}:${getApiEnvironment()}:${userId}`
}
