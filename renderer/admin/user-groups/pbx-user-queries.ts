// Queries for all users of a PBX, to show and select the members of user groups.
import { queryOptions } from '@tanstack/react-query'
import { USERS_KEY_PREFIX } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { fetchAllListPages } from '@/core/service/pagination'
import type { UserAccount } from '@/core/service/users'
import { getApiFamilies } from '@/core/session/use-api'
import { getUserFullName } from '../users/user-name'
import { paginatedPbxUsersQuery } from '../users/users-queries'

const PAGE_SIZE = 1000

interface GroupMemberOption {
  id: number
  name: string
  email: string
  username: string
}

/** Creates the query for the names of all users, sorted alphabetically. */
export function pbxUserNamesQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...USERS_KEY_PREFIX, pbxId, 'names'],
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, limit: PAGE_SIZE }
      const users = await fetchAllListPages(async offset =>
        unwrapResponse(await getApiFamilies().users.listSelect({ ...query, offset }, { signal })),
      )
      return users
        .map(({ id, full_name: name }) => ({ id, name }))
        .sort((one, other) => compare(one.name, other.name))
    },
  })
}

/** Creates the query for all users with their email addresses, sorted by name. */
export function pbxUserNamesAndEmailsQuery(pbxId: number) {
  const createPageQuery = (offset: number) =>
    paginatedPbxUsersQuery(pbxId, { limit: PAGE_SIZE, ...(offset > 0 && { offset }) })
  return queryOptions({
    queryKey: [...createPageQuery(0).queryKey, 'everybody'],
    queryFn: async context => {
      const users = await fetchAllListPages(offset => createPageQuery(offset).queryFn(context))
      return users
        .flatMap(({ user }) => (user ? toMemberOption(user) : []))
        .sort((one, other) => compare(one.name, other.name))
    },
  })
}

const { compare } = new Intl.Collator(undefined, { numeric: true })

function toMemberOption(user: UserAccount): GroupMemberOption {
  const { id, email, username } = user
  return { id, name: getUserFullName(user), email, username }
}
