import { skipToken, useQuery } from '@tanstack/react-query'
import { toIanaTimeZone } from '@/core/formats/time-zones'
import { takeAnswer } from '@/core/http/take-answer'
import { useApi } from '@/core/session/use-api'

/** What the administrators have set for the whole PBX. */
function useSystemSettings(pbxId: number | undefined) {
  const { systemSettings } = useApi()
  return useQuery({
    queryKey: ['systemSettings', pbxId ?? 0],
    queryFn: pbxId
      ? async ({ signal }) => takeAnswer(await systemSettings.getSystemSettings(pbxId, { signal }))
      : skipToken,
    retry: false,
  })
}

/** The zone in which the PBX's people read their clocks. */
export function usePbxTimeZone(pbxId: number | undefined) {
  const { data, isLoading, isError } = useSystemSettings(pbxId)
  return { pbxTimeZone: toIanaTimeZone(data?.default_time_zone?.trim() ?? ''), isLoading, isError }
}
