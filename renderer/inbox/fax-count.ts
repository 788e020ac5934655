import { useQuery } from '@tanstack/react-query'
import { takeAnswer } from '@/core/http/take-answer'
import { useApi } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-state'

const ASK_EVERY_MS = 5 * 60_000

/** The unread faxes of the PBX: `results` is their number, 0 until it is known. */
export function useFaxUnreadCount() {
  const { faxes } = useApi()
  const pbxId = useUserSession(session => session.pbxId) ?? 0
  const queryKey = ['faxUnreadCount', pbxId]
  const { data } = useQuery({
    queryKey,
    queryFn: async ({ signal }) => {
      if (pbxId === 0) return 0
      return takeAnswer(await faxes.getFaxList({ pbxId, limit: 1, unread: 'true' }, { signal })).count
    },
    staleTime: ASK_EVERY_MS,
    refetchInterval: ASK_EVERY_MS,
    refetchOnWindowFocus: false,
  })
  return { queryKey, results: data ?? 0 }
}
