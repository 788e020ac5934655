// Everybody who works on a PBX, as filters and assignments list them.
import { useQuery } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import { takeAnswer } from '@/core/http/take-answer'
import { getApiFamilies } from '@/core/session/use-api'
import { KEY_OF_USERS, userNamesQueryKey } from '@/core/session/users-query-key'
import { KEY_OF_EXTENSIONS } from './extensions'
import { KEY_OF_USER_GROUPS } from './user-groups'

/** Of the phones of every PBX. */
export const KEY_OF_DEVICES = ['devices']

const MOST_USERS = 999
const FRESH_MS = 300_000

/** By name. @public */
export function useUsersSelect(pbxId: number) {
  return useQuery({
    queryKey: userNamesQueryKey(pbxId),
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, limit: MOST_USERS, ordering: 'full_name' }
      return takeAnswer(await getApiFamilies().users.listSelect(query, { signal })).results
    },
    staleTime: FRESH_MS,
  })
}

/** After a change to somebody: every screen that names people asks anew. */
export function refreshPeople(): void {
  // Whoever joins or leaves a PBX does so with its groups.
  for (const queryKey of [KEY_OF_USERS, KEY_OF_USER_GROUPS]) void queryClient.invalidateQueries({ queryKey })
  // Lines and phones name whose they are, to whoever looks at them next.
  for (const queryKey of [KEY_OF_EXTENSIONS, KEY_OF_DEVICES]) {
    void queryClient.invalidateQueries({ queryKey, refetchType: 'none' })
  }
}
