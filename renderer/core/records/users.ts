// Everybody who works on a PBX, as filters and assignments list them.
import { useQuery } from '@tanstack/react-query'
import { takeAnswer } from '@/core/http/take-answer'
import { getApiFamilies } from '@/core/session/use-api'
import { userNamesQueryKey } from '@/core/session/users-query-key'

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
