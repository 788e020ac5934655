import { queryOptions, skipToken, useQuery } from '@tanstack/react-query'
import { STAFF_PBX_SYSTEM_SETTINGS_KEY_PREFIX, SYSTEM_SETTINGS_KEY_PREFIX } from '@/core/cache/query-keys'
import { toIanaTimeZone } from '@/core/formats/time-zones'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { SystemSettings } from '@/core/service/system-settings'
import { getApiFamilies } from '@/core/session/use-api'

/** Creates the query for the settings of a PBX, as administrators edit them. */
export function systemSettingsQuery(pbxId: number | undefined) {
  return queryOptions({
    queryKey: [...SYSTEM_SETTINGS_KEY_PREFIX, pbxId],
    queryFn: pbxId
      ? async ({ signal }) =>
          unwrapResponse(await getApiFamilies().systemSettings.getSystemSettings(pbxId, { signal }))
      : skipToken,
    retry: false,
  })
}

/** Creates the query for the settings of a PBX, as staff of the service edit them. */
export function staffPbxSystemSettingsQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...STAFF_PBX_SYSTEM_SETTINGS_KEY_PREFIX, pbxId],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().systemSettings.getSystemSettingsV2(pbxId, { signal })),
    retry: false,
  })
}

/** Returns the query for the time zone of a PBX as an IANA id. Null if none or an unknown one is set. */
export function usePbxTimeZone(pbxId: number | undefined) {
  return useQuery({ ...systemSettingsQuery(pbxId), select: readTimeZone })
}

function readTimeZone({ default_time_zone }: SystemSettings): string | null {
  return toIanaTimeZone(default_time_zone?.trim() ?? '') ?? null
}
