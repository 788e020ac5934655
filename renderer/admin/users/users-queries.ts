// Queries for the users of a PBX, and requests that change them.
import { queryOptions } from '@tanstack/react-query'
import { getDefaultStore } from 'jotai'
import { USER_ACCOUNTS_KEY_PREFIX, USERS_KEY_PREFIX } from '@/core/cache/query-keys'
import { omitFields } from '@/core/formats/omit-fields'
import { createRecordOnce } from '@/core/http/create-once'
import { matchesSentValues, sendChangeAndRetryIfLost } from '@/core/http/retry-lost-request'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { changeRecord, invalidateRecords } from '@/core/records/changes'
import { type ListQueryParams, parseListResponse } from '@/core/service/pagination'
import type {
  AssignedPbx,
  AssignedRole,
  NewPbxMembership,
  NewUser,
  PbxMembershipChanges,
  PbxUser,
  UserAccount,
  UserAccountChanges,
} from '@/core/service/users'
import { getApiFamilies } from '@/core/session/use-api'
import { renameSessionUser, userSessionDataAtom } from '@/core/session/user-session-record'

const QUERY_KEY = [...USERS_KEY_PREFIX, 'administration']

export function paginatedPbxUsersQuery(pbxId: number, query: ListQueryParams) {
  return {
    queryKey: [...QUERY_KEY, 'list', pbxId, query],
    queryFn: async ({ signal }: { signal: AbortSignal }) =>
      unwrapResponse(await getApiFamilies().users.listByPbx(pbxId, query, { signal })),
  }
}

/** Creates the query for a user's account, with the settings on each PBX. */
export function userAccountQuery(userId: number) {
  return queryOptions({
    queryKey: [...USER_ACCOUNTS_KEY_PREFIX, userId],
    queryFn: async ({ signal }) => unwrapResponse(await getApiFamilies().users.getUser(userId, { signal })),
  })
}

export function rolesOfUserQuery(userId: number) {
  return queryOptions({
    queryKey: [...QUERY_KEY, 'assignedRoles', userId],
    queryFn: async ({ signal }) => {
      const response = await getApiFamilies().users.getUserRoles(userId, { signal })
      const { results } = unwrapResponse(parseListResponse<AssignedRole>(response, { name: 'roles' }))
      return results.filter(({ name, type }) => name || type)
    },
  })
}

/** Creates the query for the PBXs that a user belongs to. */
export function userPbxesQuery(userId: number) {
  return queryOptions({
    queryKey: [...QUERY_KEY, 'pbxes', userId],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().users.getUserPbxes(userId, {}, { signal })).results.flatMap(
        toPbx,
      ),
  })
}

/** Creates the query for the roles that can be assigned. */
export function assignableRolesQuery() {
  return queryOptions({
    queryKey: [...QUERY_KEY, 'roles'],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().users.getAvailableRoles({}, { signal })).results,
  })
}

/** Resolves to the new account. The response may also be empty. */
export function createUser(user: NewUser): Promise<{ id?: number } | null> {
  const { users } = getApiFamilies()
  return createRecordOnce({
    key: ['user', user],
    create: () => changeRecord('user', users.createUser(user)),
    findEqual: async () => (await findMembers(user.pbx, user.username)).flatMap(member => member.user ?? []),
  })
}

export async function updateUser(userId: number, changes: UserAccountChanges) {
  const response = await changeRecord('user', getApiFamilies().users.updateUser(userId, changes))
  // The response may be empty. In accounts, `role` is a name, but its id was sent.
  const saved: Partial<UserAccount> = { ...omitFields(changes, ['role']), ...response }
  const { sessionUser } = getDefaultStore().get(userSessionDataAtom)
  // The header shows the name of the signed-in user.
  if (sessionUser && Number(sessionUser.id) === userId) {
    const { first_name, last_name } = { ...sessionUser, ...saved }
    renameSessionUser({ first_name: first_name ?? '', last_name: last_name ?? '' })
  }
  return saved
}

export function addToPbx(pbxId: number, member: NewPbxMembership) {
  return createRecordOnce({
    key: ['membership', pbxId, member],
    create: () => changeRecord('user', getApiFamilies().users.addToPbx(pbxId, member)),
    findEqual: async () => {
      const { username } = unwrapResponse(await getApiFamilies().users.getUser(member.user))
      return findMembers(pbxId, username)
    },
  })
}

async function findMembers(pbxId: number, username: string): Promise<PbxUser[]> {
  const { results } = unwrapResponse(
    await getApiFamilies().users.listByPbx(pbxId, { search: username.trim() }),
  )
  return results.filter(({ user }) => user?.username === username.trim())
}

export function updatePbxUser(pbxId: number, userId: number, changes: PbxMembershipChanges) {
  const { getUser, updatePbxUser: update } = getApiFamilies().users
  const request = sendChangeAndRetryIfLost<unknown>(
    () => update(pbxId, userId, changes),
    async () => {
      const { pbx_users } = unwrapResponse(await getUser(userId))
      return pbx_users?.find(stored => stored.pbx_id === pbxId && matchesSentValues(stored, changes))
    },
  )
  return changeRecord('user', request)
}

/** Removes a user, and assigns their extensions and devices to the new owner, who may be the signed-in user. */
export async function removeFromPbx(pbxId: number, userId: number, newOwnerId?: number) {
  const { users } = getApiFamilies()
  await changeRecord('user', users.removeFromPbx(pbxId, userId, { reassign_assets_to: newOwnerId }))
  void invalidateRecords('extension')
}

/** Returns an empty array for an entry without an id. */
function toPbx({ id, pbx_id, name, pbx_name }: AssignedPbx): { id: number; name: string }[] {
  const pbxId = Number.parseInt(String(id ?? pbx_id), 10)
  if (Number.isNaN(pbxId)) return []
  return [{ id: pbxId, name: (name ?? pbx_name)?.trim() || `PBX ${pbxId}` }]
}
