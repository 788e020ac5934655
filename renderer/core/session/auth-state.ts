// The tokens of this page. Every request reads them from here; local storage holds them for the next start
// and for the other windows, each of which goes on with its own until the service refuses them.
import { atom, getDefaultStore } from 'jotai'
import { type AuthData, AuthEventType, AuthUpdateType } from '@/core/events/auth-events'
import { EmitterService } from '@/core/events/event-bus'
import { Logger } from '@/core/logging/logger'
import { writeLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { asNumber, asObject, asText } from '@/core/storage/stored-shapes'
import { decodeJwtUser } from './jwt'

export type AppSessionJwts = NonNullable<AuthData['appSessionJwts']>

const FIRST_BACK_OFF_MS = 2_000
const LONGEST_BACK_OFF_MS = 30_000

const asAuthData = asObject<AuthData>(
  {},
  {
    appSessionJwts: asObject<AppSessionJwts>({ access_token: asText, refresh_token: asText }),
    _refreshAttemptCount: asNumber,
  },
)

const logger = new Logger('AuthenticationState')
const store = getDefaultStore()
/** What stood in storage when it had no room for the page's own pair: that pair lives in the page alone. */
let textInTheWay: string | null | undefined

export const authDataAtom = atom<AuthData>({
  ...readStoredAuthData(),
  _isRefreshingAuth: false,
  _lastRefreshAttempt: undefined,
  _refreshAttemptCount: 0,
})

export function getAuthState(): AuthData {
  return { ...store.get(authDataAtom) }
}

export function isSignedIn(): boolean {
  return Boolean(store.get(authDataAtom).appSessionJwts?.access_token)
}

/** What local storage holds now: another window may have changed it. */
export function readStoredAuthData(): AuthData {
  try {
    return asAuthData(JSON.parse(localStorage.getItem(StorageKey.AuthData) ?? '{}')) ?? {}
  } catch (error) {
    logger.error('Failed to parse authData from localStorage', error)
    return {}
  }
}

/** Signs the page in with this pair, or out of it without one. */
export function setAppSessionJwts(jwts: AppSessionJwts | undefined): true {
  keepInPage(jwts)
  const isStored = writeLocalStorageValue(StorageKey.AuthData, store.get(authDataAtom))
  textInTheWay = isStored ? undefined : localStorage.getItem(StorageKey.AuthData)
  announceJwts()
  return true
}

export function clearAllAuthenticationData(): void {
  store.set(authDataAtom, {})
  writeLocalStorageValue(StorageKey.AuthData, {})
}

/**
 * What local storage holds, seen from this page: its own pair, a newer one that another window bought for the
 * same user, or nobody's or somebody else's. To a page without a pair every one is newer.
 */
export function compareStoredTokens(): 'own' | 'newer' | 'foreign' {
  if (textInTheWay !== undefined && localStorage.getItem(StorageKey.AuthData) === textInTheWay) return 'own'
  const own = store.get(authDataAtom).appSessionJwts
  const stored = readStoredAuthData().appSessionJwts
  if (stored?.access_token === own?.access_token && stored?.refresh_token === own?.refresh_token) return 'own'
  const storedUserId = decodeJwtUser(stored?.access_token)?.id
  if (storedUserId === undefined) return 'foreign'
  if (!own) return 'newer'
  if (storedUserId !== decodeJwtUser(own.access_token)?.id) return 'foreign'
  return stored?.refresh_token && stored.refresh_token !== own.refresh_token ? 'newer' : 'own'
}

/** Takes over the newer pair that another window has stored. Tells whether there was one. */
export function adoptStoredTokens(): boolean {
  if (compareStoredTokens() !== 'newer') return false
  // Storage is not written: a sign-out in another window may be emptying it at this moment.
  keepInPage(readStoredAuthData().appSessionJwts)
  announceJwts({ isTakenOver: true })
  return true
}

/** Gives up a refresh token that the service refuses, so that nobody tries it again. */
export function clearRefreshToken(): void {
  const jwts = store.get(authDataAtom).appSessionJwts
  if (!jwts?.refresh_token) return
  const withoutRefresh = { ...jwts, refresh_token: '' }
  const isStored = readStoredAuthData().appSessionJwts?.refresh_token === jwts.refresh_token
  if (isStored) setAppSessionJwts(withoutRefresh)
  else store.set(authDataAtom, current => ({ ...current, appSessionJwts: withoutRefresh }))
}

/** Whether another window has met the end of the session that this page still takes for good. */
export function hasGivenUpElsewhere(): boolean {
  const isGood = Boolean(store.get(authDataAtom).appSessionJwts?.refresh_token)
  const isGivenUp = readStoredAuthData().appSessionJwts?.refresh_token === ''
  return isGood && isGivenUp && textInTheWay === undefined && compareStoredTokens() === 'own'
}

/** Whether the realtime connection may check its credentials now: one check at a time, each later than the last. */
export function canAttemptRefresh(): boolean {
  const { _isRefreshingAuth, _lastRefreshAttempt = 0, _refreshAttemptCount = 0 } = store.get(authDataAtom)
  const backOff = Math.min(FIRST_BACK_OFF_MS * 2 ** _refreshAttemptCount, LONGEST_BACK_OFF_MS)
  return !_isRefreshingAuth && Date.now() - _lastRefreshAttempt >= backOff
}

export function setRefreshingAuth(isRefreshing: boolean): void {
  if (isRefreshing) {
    store.set(authDataAtom, current => ({
      ...current,
      _isRefreshingAuth: true,
      _lastRefreshAttempt: Date.now(),
      _refreshAttemptCount: (current._refreshAttemptCount ?? 0) + 1,
    }))
  } else {
    store.set(authDataAtom, current => ({ ...current, _isRefreshingAuth: false }))
    announceJwts()
  }
}

function keepInPage(jwts: AppSessionJwts | undefined): void {
  const { appSessionJwts: _, ...others } = store.get(authDataAtom)
  store.set(authDataAtom, { ...others, ...(jwts && { appSessionJwts: jwts }), _refreshAttemptCount: 0 })
}

function announceJwts(details: { isTakenOver?: boolean } = {}): void {
  EmitterService.emit(AuthEventType.USER_AUTH_DATA_UPDATED, {
    newAuthState: getAuthState(),
    updateType: AuthUpdateType.AppSessionJwt,
    ...details,
  })
}
