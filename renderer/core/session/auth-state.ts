// The tokens of this page, which all requests use. Local storage contains them for the next page load and for other
// windows. Each window uses its own tokens until the service rejects them.
import { atom, getDefaultStore } from 'jotai'
import { type AuthData, AuthEventType, AuthUpdateType } from '@/core/events/auth-events'
import { EmitterService } from '@/core/events/event-bus'
import { Logger } from '@/core/logging/logger'
import { writeLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import {
  createStoredObjectParser,
  parseStoredNumber,
  parseStoredString,
} from '@/core/storage/stored-value-parsers'
import { decodeJwtUser } from './jwt'

export type AppSessionJwts = NonNullable<AuthData['appSessionJwts']>

const MIN_BACKOFF_MS = 2_000
const MAX_BACKOFF_MS = 30_000

const parseAuthData = createStoredObjectParser<AuthData>(
  {},
  {
    appSessionJwts: createStoredObjectParser<AppSessionJwts>({
      access_token: parseStoredString,
      refresh_token: parseStoredString,
    }),
    _refreshAttemptCount: parseStoredNumber,
  },
)

const logger = new Logger('AuthenticationState')
const store = getDefaultStore()
/** The content of local storage at the time when it was too full to store the tokens of this page. */
let unreplacedText: string | null | undefined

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

/** Reads the tokens from local storage, where another window may have changed them. */
export function readStoredAuthData(): AuthData {
  try {
    return parseAuthData(JSON.parse(localStorage.getItem(StorageKey.AuthData) ?? '{}')) ?? {}
  } catch (error) {
    logger.error('Failed to parse authData from localStorage', error)
    return {}
  }
}

/** Signs the page in with these tokens, or out if undefined. */
export function setAppSessionJwts(jwts: AppSessionJwts | undefined): true {
  setPageJwts(jwts)
  const isStored = writeLocalStorageValue(StorageKey.AuthData, store.get(authDataAtom))
  unreplacedText = isStored ? undefined : localStorage.getItem(StorageKey.AuthData)
  emitJwtsUpdated()
  return true
}

export function clearAllAuthenticationData(): void {
  store.set(authDataAtom, {})
  writeLocalStorageValue(StorageKey.AuthData, {})
}

/**
 * Compares the tokens in local storage with those of this page. `newer`: another window has refreshed the tokens of the
 * same user, or this page has none. `foreign`: the user has signed out, or another user has signed in.
 */
export function compareStoredTokens(): 'own' | 'newer' | 'foreign' {
  if (unreplacedText !== undefined && localStorage.getItem(StorageKey.AuthData) === unreplacedText)
    return 'own'
  const own = store.get(authDataAtom).appSessionJwts
  const stored = readStoredAuthData().appSessionJwts
  if (stored?.access_token === own?.access_token && stored?.refresh_token === own?.refresh_token) return 'own'
  const storedUserId = decodeJwtUser(stored?.access_token)?.id
  if (storedUserId === undefined) return 'foreign'
  if (!own) return 'newer'
  if (storedUserId !== decodeJwtUser(own.access_token)?.id) return 'foreign'
  return stored?.refresh_token && stored.refresh_token !== own.refresh_token ? 'newer' : 'own'
}

/** Uses the newer tokens that another window has stored. Returns false if there are none. */
export function adoptStoredTokens(): boolean {
  if (compareStoredTokens() !== 'newer') return false
  // This must not write to local storage, because another window may be signing out at this moment.
  setPageJwts(readStoredAuthData().appSessionJwts)
  emitJwtsUpdated({ isFromOtherWindow: true })
  return true
}

/** Removes a refresh token that the service has rejected, so that no window uses it again. */
export function clearRefreshToken(): void {
  const jwts = store.get(authDataAtom).appSessionJwts
  if (!jwts?.refresh_token) return
  const withoutRefresh = { ...jwts, refresh_token: '' }
  const isStored = readStoredAuthData().appSessionJwts?.refresh_token === jwts.refresh_token
  if (isStored) setAppSessionJwts(withoutRefresh)
  else store.set(authDataAtom, current => ({ ...current, appSessionJwts: withoutRefresh }))
}

/** Returns whether another window found that the session has expired, while this page still has its refresh token. */
export function hasSessionExpiredInOtherWindow(): boolean {
  const hasRefreshToken = Boolean(store.get(authDataAtom).appSessionJwts?.refresh_token)
  const isStoredTokenCleared = readStoredAuthData().appSessionJwts?.refresh_token === ''
  return (
    hasRefreshToken && isStoredTokenCleared && unreplacedText === undefined && compareStoredTokens() === 'own'
  )
}

/** Returns whether the realtime connection may check its credentials now. The delay doubles after each check. */
export function canAttemptRefresh(): boolean {
  const {
    _isRefreshingAuth,
    _lastRefreshAttempt = Number.NEGATIVE_INFINITY,
    _refreshAttemptCount = 0,
  } = store.get(authDataAtom)
  const backoff = Math.min(MIN_BACKOFF_MS * 2 ** _refreshAttemptCount, MAX_BACKOFF_MS)
  return !_isRefreshingAuth && performance.now() - _lastRefreshAttempt >= backoff
}

export function setRefreshingAuth(isRefreshing: boolean): void {
  if (isRefreshing) {
    store.set(authDataAtom, current => ({
      ...current,
      _isRefreshingAuth: true,
      _lastRefreshAttempt: performance.now(),
      _refreshAttemptCount: (current._refreshAttemptCount ?? 0) + 1,
    }))
  } else {
    store.set(authDataAtom, current => ({ ...current, _isRefreshingAuth: false }))
    emitJwtsUpdated()
  }
}

function setPageJwts(jwts: AppSessionJwts | undefined): void {
  const { appSessionJwts: _, ...others } = store.get(authDataAtom)
  store.set(authDataAtom, { ...others, ...(jwts && { appSessionJwts: jwts }), _refreshAttemptCount: 0 })
}

function emitJwtsUpdated({ isFromOtherWindow = false } = {}): void {
  EmitterService.emit(AuthEventType.USER_AUTH_DATA_UPDATED, {
    newAuthState: getAuthState(),
    updateType: AuthUpdateType.AppSessionJwt,
    isFromOtherWindow,
  })
}
