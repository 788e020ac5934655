// Turns the choice of a PBX into the user's session: everything that the rest of the app takes for granted
// about who works, on which PBX and with what.
import { atom, getDefaultStore } from 'jotai'
import { takeAnswer } from '@/core/http/take-answer'
import { Logger } from '@/core/logging/logger'
import { noop } from '@/core/page/noop'
import { deployment } from '@/core/platform/deployment'
import type { ApiFamilies } from '@/core/service/api-families'
import type { Extension } from '@/core/service/extensions'
import type { Pbx } from '@/core/service/pbxes'
import type { UserRoles, UserSummary } from '@/core/service/users'
import { type VoipProfile, VoipProfileType } from '@/core/service/voip-profiles'
import { getAuthState, isSignedIn } from './auth-state'
import { decodeJwtUser, type SessionUser } from './jwt'
import { asUserRoles } from './roles'
import { isSessionExpired } from './session-expiry'
import { getPbxId, type UserSessionData, userSessionDataAtom } from './user-session-record'

interface LoadedSession {
  pbx: Pbx
  pbxUsers: UserSummary[]
  userExtensions: Extension[]
  sessionUser: SessionUser | undefined
  userRoles: UserRoles | undefined
  botProfiles: VoipProfile[] | undefined
}

const MOST_ENTRIES = 999
const SIGN_IN_PROBLEMS = [401, 403]
const REFUSALS = [403, 404]

const logger = new Logger('UserState')
const store = getDefaultStore()
let latest: { pbxId: number; load: Promise<void> } | undefined
let latestLines: symbol | undefined

export const isSessionLoadingAtom = atom(false)

/** The PBX into which the service has last refused to let the user. */
export const refusedPbxIdAtom = atom<number | undefined>(undefined)

export function hasLoadedSession(): boolean {
  return latest !== undefined
}

/**
 * Makes this the session's PBX. Ends once the session is stored, or fails and leaves the earlier one in place.
 * A choice that was followed by another ends as that other one does. `mayEnter` is asked once everything is loaded, which
 * can take a while, and fails if the user had better stay.
 */
export function loadSession(
  api: ApiFamilies,
  pbxId: number,
  mayEnter: () => Promise<void> = async () => {},
): Promise<void> {
  const load = run()
  latest = { pbxId, load }
  store.set(isSessionLoadingAtom, true)
  // Whoever only watches the session need not catch this.
  load.catch(noop)
  return load

  async function run(): Promise<void> {
    const outcome = await fetchSession(api, pbxId).then(
      loaded =>
        mayEnter().then(
          () => () => storeSession(loaded),
          reason => () => {
            throw reason
          },
        ),
      error => () => reportFailure(pbxId, error),
    )
    if (latest?.load !== load) return latest?.load
    store.set(isSessionLoadingAtom, false)
    outcome()
  }
}

/**
 * Reads anew what follows from a changed PBX. Whoever has gone to another one meanwhile, or is on the way there, is not
 * taken back.
 */
export function refreshSession(api: ApiFamilies, pbxId: number): void {
  if (getPbxId() === pbxId && !store.get(isSessionLoadingAtom)) void loadSession(api, pbxId)
}

/** The same for somebody who asks for it, and is told how it ends: it may be the other PBX that they wait for. */
export function reloadSession(api: ApiFamilies, pbxId: number): Promise<void> {
  if (latest && latest.pbxId !== pbxId && store.get(isSessionLoadingAtom)) return latest.load
  return loadSession(api, pbxId)
}

/** After a change to the lines of a PBX: the user may have another one now, or the same under another name. */
export async function refreshOwnLines(api: ApiFamilies, pbxId: number): Promise<void> {
  if (getPbxId() !== pbxId) return
  const question = Symbol()
  latestLines = question
  const { ok, data } = await listOwnLines(api, pbxId)
  if (!ok || latestLines !== question || getPbxId() !== pbxId) return
  store.set(userSessionDataAtom, session => ({
    ...session,
    pbxExtensions: data.results,
    ...(session.currentUserExtensions && chooseLine(pbxId, data.results, session.currentUserExtensions)),
  }))
}

const listOwnLines = (api: ApiFamilies, pbxId: number) =>
  api.extensions.listLegacy({
    pbx_id: pbxId,
    limit: MOST_ENTRIES,
    type: 'ExtensionLine',
    ordering: 'name',
  })

async function fetchSession(api: ApiFamilies, pbxId: number): Promise<LoadedSession> {
  const sessionUser = decodeJwtUser(getAuthState().appSessionJwts?.access_token)
  const ofPbx = { pbx_id: pbxId, limit: MOST_ENTRIES }
  const [pbx, extensions, users, roles, bots] = await Promise.all([
    api.pbxes.getPbx(pbxId),
    listOwnLines(api, pbxId),
    api.users.listSelect(ofPbx),
    sessionUser?.id === undefined ? undefined : api.users.getUserRoles(sessionUser.id),
    api.voipProfiles.list({ ...ofPbx, subject_type: VoipProfileType.Bot }),
  ])
  logger.info('User Extensions Result', { ok: extensions.ok, status: extensions.status })
  return {
    pbx: withFeatures(takeAnswer(pbx)),
    userExtensions: takeAnswer(extensions).results,
    pbxUsers: takeAnswer(users).results,
    userRoles: roles && asUserRoles(takeAnswer(roles)),
    // The session works without them.
    botProfiles: bots.ok ? bots.data.results : undefined,
    sessionUser,
  }
}

/** What the service says nothing about is off: nobody is kept out for it. */
const withFeatures = (pbx: Pbx): Pbx => ({ ...pbx, features: { ...pbx.features } })

function storeSession(loaded: LoadedSession): void {
  // Signed out meanwhile: nothing of the user may come back.
  if (!isSignedIn()) throw new Error('Nobody is signed in any more.')
  logger.info('Successfully fetched user session dependencies')
  store.set(refusedPbxIdAtom, undefined)
  store.set(userSessionDataAtom, previous => toRecord(loaded, previous))
}

function toRecord(loaded: LoadedSession, previous: UserSessionData): UserSessionData {
  const { pbx, userExtensions, sessionUser, ...others } = loaded
  const nameInToken = sessionUser && `${sessionUser.first_name} ${sessionUser.last_name}`
  return {
    ...others,
    pbx,
    pbxId: pbx.id,
    sessionUser:
      nameInToken === previous.nameInToken ? keepName(sessionUser, previous.sessionUser) : sessionUser,
    nameInToken,
    pbxExtensions: userExtensions,
    ...chooseLine(pbx.id, userExtensions, keepExtensions(loaded, previous)),
    messagingEnabled: pbx.features.messaging_enabled,
    enhancedCallLogsEnabled: pbx.features.web_app_call_logs,
    callAnalyticsEnabled: pbx.features.call_analytics,
    agentStatusesEnabled: pbx.features.agent_statuses,
    isErrored: false,
    isInternalUser: Boolean(sessionUser?.email?.endsWith(`@${deployment.internalEmailDomain}`)),
  }
}

/** Tokens may go on telling the name that their user had at the sign-in. */
function keepName(told: SessionUser | undefined, known: SessionUser | undefined): SessionUser | undefined {
  if (!told || !known || known.id !== told.id) return told
  const { id: _id, username: _username, email: _email, ...name } = known
  return { ...told, ...name }
}

/** The one that the user acts as on this PBX goes by the name and number that it has now. */
function chooseLine(
  pbxId: number,
  lines: readonly Extension[],
  known: UserSessionData['currentUserExtensions'],
): Pick<UserSessionData, 'currentUserExtensions' | 'currentUserExtension' | 'currentUserExtensionId'> {
  const chosen = known?.[pbxId]
  const line = lines.find(({ id }) => id === chosen?.id) ?? chosen
  return {
    ...(known && { currentUserExtensions: line ? { ...known, [pbxId]: line } : known }),
    currentUserExtension: line,
    currentUserExtensionId: line?.id,
  }
}

/** The lines that this user has acted as; those of whoever was here before mean nothing. */
function keepExtensions(
  { pbx, sessionUser }: LoadedSession,
  previous: UserSessionData,
): UserSessionData['currentUserExtensions'] {
  if (previous.sessionUser?.id !== sessionUser?.id) return undefined
  const { currentUserExtensions, currentUserExtension, pbxId } = previous
  if (currentUserExtensions) return currentUserExtensions
  return currentUserExtension && pbxId === pbx.id ? { [pbx.id]: currentUserExtension } : undefined
}

function reportFailure(pbxId: number, error: unknown): never {
  logger.error('Failed to fetch user session dependencies', error, { pbxId })
  const status = typeof error === 'object' && error !== null && 'status' in error ? error.status : undefined
  const isOneOf = (statuses: number[]) => statuses.some(known => known === status)
  if (isOneOf(REFUSALS) && !isSessionExpired()) store.set(refusedPbxIdAtom, pbxId)
  // Those two are the business of the sign-in.
  if (!isOneOf(SIGN_IN_PROBLEMS) && isSignedIn()) {
    store.set(userSessionDataAtom, previous => ({ ...previous, isErrored: true }))
  }
  throw error
}
