import { queryOptions, skipToken, useQuery } from '@tanstack/react-query'
import { STAFF_SYSTEM_SETTINGS_QUERY_KEY, SYSTEM_SETTINGS_QUERY_KEY } from '@/core/cache/query-keys'
import { toIanaTimeZone } from '@/core/formats/time-zones'
import { takeAnswer } from '@/core/http/take-answer'
import type { SystemSettings } from '@/core/service/system-settings'
import { getApiFamilies } from '@/core/session/use-api'

/** What the administrators have set for the whole PBX. */
export function systemSettingsQuery(pbxId: number | undefined) {
  return queryOptions({
    queryKey: [...SYSTEM_SETTINGS_QUERY_KEY, pbxId],
    queryFn: pbxId
      ? async ({ signal }) =>
          takeAnswer(await getApiFamilies().systemSettings.getSystemSettings(pbxId, { signal }))
      : skipToken,
    retry: false,
  })
}

/** The same record, as the service's staff edit it. */
export function staffSystemSettingsQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...STAFF_SYSTEM_SETTINGS_QUERY_KEY, pbxId],
    queryFn: async ({ signal }) =>
      takeAnswer(await getApiFamilies().systemSettings.getSystemSettingsV2(pbxId, { signal })),
    retry: false,
  })
}

/** The zone in which the PBX's people read their clocks; null where nobody has set one that clocks know. */
export function usePbxTimeZone(pbxId: number | undefined) {
  return useQuery({ ...systemSettingsQuery(pbxId), select: readTimeZone })
}

function readTimeZone({ default_time_zone }: SystemSettings): string | null {
  return toIanaTimeZone(default_time_zone?.trim() ?? '') ?? null
}
