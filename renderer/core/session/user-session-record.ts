// Stores the session that `load-session.ts` has loaded. All windows share this record through local storage. Only a
// sign-out should remove it, so any other loss is logged.
import { atom, getDefaultStore, type WritableAtom } from 'jotai'
import { atomWithStorage } from 'jotai/utils'
import { Logger } from '@/core/logging/logger'
import { isProductionEnvironment } from '@/core/platform/environment'
import type { Extension } from '@/core/service/extensions'
import type { Pbx } from '@/core/service/pbxes'
import type { UserRoles, UserSummary } from '@/core/service/users'
import type { LineAssignee } from '@/core/service/voip-profiles'
import { isLosingChangesAtom, watchLocalStorageInOtherTabs } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import {
  createStoredListParser,
  createStoredObjectParser,
  parseStoredNumber,
  parseStoredString,
} from '@/core/storage/stored-value-parsers'
import { authDataAtom, readStoredAuthData } from './auth-state'
import { decodeJwtUser, type SessionUser } from './jwt'
import { parseStoredUserRoles } from './roles'
import { parseStoredLine, parseStoredSelectedLines, storeSelectedLines } from './selected-lines'

export interface UserSessionData {
  pbxId?: number
  pbx?: Pbx
  pbxUsers?: UserSummary[]
  sessionUser?: SessionUser | undefined
  /** The user's name in the token with which the session was loaded. */
  nameInToken?: string | undefined
  /** The signed-in user's own lines on this PBX. */
  pbxExtensions?: Extension[]
  /** The line that the user makes calls with, by PBX id. */
  currentUserExtensions?: Record<number, Extension>
  currentUserExtensionId?: number | undefined
  currentUserExtension?: Extension | undefined
  /** A selected line that now belongs to a colleague or was deleted, until a visible tab has shown a message about it. */
  lostLine?: Extension | undefined
  messagingEnabled?: boolean | undefined
  enhancedCallLogsEnabled?: boolean | undefined
  callAnalyticsEnabled?: boolean | undefined
  agentStatusesEnabled?: boolean | undefined
  userRoles?: UserRoles | undefined
  /** Whether the last load failed for a reason other than rejected tokens or missing access. */
  isErrored?: boolean
  isInternalUser?: boolean
  botProfiles?: LineAssignee[] | undefined
}

type SessionUpdate = UserSessionData | ((previous: UserSessionData) => UserSessionData)

const KEY = StorageKey.UserSessionData
const NO_SESSION: UserSessionData = {}

const parseSession = createStoredObjectParser<UserSessionData>(
  {},
  {
    pbxId: parseStoredNumber,
    pbx: createStoredObjectParser<Pbx>({
      id: parseStoredNumber,
      name: parseStoredString,
      features: createStoredObjectParser<Pbx['features']>({}),
    }),
    pbxUsers: createStoredListParser(createStoredObjectParser<UserSummary>({ id: parseStoredNumber })),
    sessionUser: createStoredObjectParser<SessionUser>({}),
    nameInToken: parseStoredString,
    pbxExtensions: createStoredListParser(parseStoredLine),
    currentUserExtensions: parseStoredSelectedLines,
    currentUserExtensionId: parseStoredNumber,
    currentUserExtension: parseStoredLine,
    lostLine: parseStoredLine,
    userRoles: parseStoredUserRoles,
    botProfiles: createStoredListParser(createStoredObjectParser<LineAssignee>({})),
  },
)

const logger = new Logger('AuthenticationState')

let cachedRecord: { text: string | null; record: UserSessionData } = { text: null, record: {} }
let lastFilledRecord: UserSessionData = {}
let lastWrittenAt: number | undefined
let isSigningOut = false

const recordAtom = atomWithStorage<UserSessionData>(
  KEY,
  NO_SESSION,
  {
    getItem: readRecord,
    setItem: (_key, record) => writeRecord(record),
    removeItem: removeRecord,
    // A sign-out empties the record. Other windows ignore that and react to the removed tokens instead.
    subscribe: (_key, onChange) =>
      watchLocalStorageInOtherTabs(KEY, () => {
        const record = readRecord()
        if (!isEmpty(record)) onChange(record)
      }),
  },
  { getOnInit: true },
)

/** The session record, or an empty one if the stored record belongs to another user. */
export const userSessionDataAtom: WritableAtom<UserSessionData, [SessionUpdate], void> = atom(
  get => {
    const record = get(recordAtom)
    const user = decodeJwtUser(get(authDataAtom).appSessionJwts?.access_token)
    return belongsToOtherUser(record, user) ? NO_SESSION : record
  },
  (get, set, update: SessionUpdate) =>
    set(recordAtom, update instanceof Function ? update(readLatestRecord(get(userSessionDataAtom))) : update),
)

/** Returns the latest record of the same user. The atom gets changes of other tabs with a delay. */
function readLatestRecord(record: UserSessionData): UserSessionData {
  const stored = readRecord()
  return stored.sessionUser?.id === record.sessionUser?.id ? stored : record
}

/** Returns whether the stored record belongs to another user than the signed-in one. */
export function isStoredSessionOfOtherUser(): boolean {
  const user = decodeJwtUser(readStoredAuthData().appSessionJwts?.access_token)
  return belongsToOtherUser(readRecord(), user)
}

function belongsToOtherUser({ sessionUser }: UserSessionData, user: SessionUser | undefined): boolean {
  return user !== undefined && sessionUser !== undefined && sessionUser.id !== user.id
}

/** Changes the name of the signed-in user in the session. */
export function renameSessionUser(name: Pick<SessionUser, 'first_name' | 'last_name'>): void {
  const store = getDefaultStore()
  // The user may have signed out while the request was pending.
  if (!store.get(userSessionDataAtom).sessionUser) return
  store.set(userSessionDataAtom, ({ sessionUser, ...session }) => ({
    ...session,
    sessionUser: sessionUser && { ...sessionUser, ...name },
  }))
}

/**
 * Empties the record when the user signs out, and keeps their selected lines for the next sign-in. Any other way to
 * empty it is logged as an error.
 */
export function clearUserSession(): void {
  const { sessionUser, currentUserExtensions = {} } = readRecord()
  if (sessionUser?.id !== undefined) storeSelectedLines(sessionUser.id, currentUserExtensions)
  isSigningOut = true
  getDefaultStore().set(userSessionDataAtom, {})
  isSigningOut = false
}

function readRecord(): UserSessionData {
  try {
    const text = localStorage.getItem(KEY)
    if (text === cachedRecord.text) return cachedRecord.record
    cachedRecord = { text, record: {} }
    if (text) cachedRecord.record = parseSession(JSON.parse(text)) ?? {}
    if (!isEmpty(cachedRecord.record)) lastFilledRecord = cachedRecord.record
  } catch (error) {
    logger.error('Failed to parse user-session-data from localStorage', error, { key: KEY })
    if (hasStoredToken()) {
      logger.warn('user-session-data parse error but auth token exists - recovery may be needed')
    }
  }
  return cachedRecord.record
}

function writeRecord(record: UserSessionData): void {
  if (isEmpty(record) && !isSigningOut) reportEmptyWrite()
  else {
    lastFilledRecord = record
    lastWrittenAt = Date.now()
  }
  const fields = Object.keys(record)
  const isIncomplete = !record.pbx && (!record.sessionUser || fields.length <= 1)
  if (isIncomplete && !isSigningOut && hasStoredToken()) {
    const message = 'Detected auth/user-state mismatch: auth token exists but user-session-data is empty'
    logger.warn(message, { fields })
  }
  try {
    const text = JSON.stringify(record)
    // Changes of other windows are visible with a delay. Writing an unchanged record could undo such a change.
    if (text !== localStorage.getItem(KEY)) localStorage.setItem(KEY, text)
    cachedRecord = { text, record }
  } catch (error) {
    cachedRecord = { ...cachedRecord, record }
    logger.error('Failed to write user-session-data to localStorage', error, { key: KEY })
    getDefaultStore().set(isLosingChangesAtom, true)
  }
}

function removeRecord(): void {
  logger.warn('user-session-data removed from localStorage', getLossDetails())
  lastFilledRecord = {}
  cachedRecord = { text: null, record: {} }
  localStorage.removeItem(KEY)
}

function reportEmptyWrite(): void {
  const hadRecord = !isEmpty(lastFilledRecord)
  if (hadRecord) {
    const timeSinceLastSet = lastWrittenAt === undefined ? null : Date.now() - lastWrittenAt
    const details = { ...getLossDetails(), currentState: {}, timeSinceLastSet }
    logger.error('user-session-data became empty unexpectedly', undefined, details)
  }
  logger.error('setUserState({}) called - empty object being written to localStorage', undefined, {
    key: KEY,
    ...(!isProductionEnvironment() && { stackTrace: new Error().stack }),
    ...(hadRecord && { previousState: getSummary(lastFilledRecord) }),
  })
}

function getLossDetails() {
  return {
    previousState: getSummary(lastFilledRecord),
    caller: new Error().stack?.split('\n').slice(2, 8).join('\n') ?? 'unknown',
    timestamp: new Date().toISOString(),
  }
}

function getSummary({ pbxId, pbx, sessionUser }: UserSessionData) {
  return { hasPbx: Boolean(pbx), hasSessionUser: Boolean(sessionUser), pbxId, userId: sessionUser?.id }
}

function hasStoredToken(): boolean {
  return Boolean(readStoredAuthData().appSessionJwts?.access_token)
}

function isEmpty(record: UserSessionData): boolean {
  return Object.keys(record).length === 0
}

/** Returns the PBX id of the stored session, which another tab may have just changed. */
export function loadStoredSessionPbxId(): number | undefined {
  return readRecord().pbxId
}

/** Returns the id of the current PBX, for code outside of components. */
export function getCurrentPbxId(): number | undefined {
  return getDefaultStore().get(userSessionDataAtom).pbxId
}
