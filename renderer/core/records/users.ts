// The users of a PBX, as options of filters and select fields.
import { useQuery } from '@tanstack/react-query'
import { allUserNamesQuery } from '@/core/session/session-queries'
import { getApiFamilies } from '@/core/session/use-api'

const STALE_TIME_MS = 300_000

/** Returns the users of a PBX, sorted by name. */
export function useUsersSelect(pbxId: number) {
  return useQuery({ ...allUserNamesQuery(getApiFamilies(), pbxId), staleTime: STALE_TIME_MS })
}
