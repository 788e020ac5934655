// Everybody who works on a PBX, as filters and assignments list them.
import { useQuery } from '@tanstack/react-query'
import { userNamesQuery } from '@/core/session/session-queries'
import { getApiFamilies } from '@/core/session/use-api'

const FRESH_MS = 300_000

/** By name. @public */
export function useUsersSelect(pbxId: number) {
  return useQuery({ ...userNamesQuery(getApiFamilies(), pbxId), staleTime: FRESH_MS })
}
