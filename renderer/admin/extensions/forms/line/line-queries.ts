import { queryOptions } from '@tanstack/react-query'
import { USERS_QUERY_KEY } from '@/core/cache/query-keys'
import { takeAnswer } from '@/core/http/take-answer'
import { keyOfExtensions } from '@/core/records/extensions'
import { VoipProfileType } from '@/core/service/voip-profiles'
import { getApiFamilies } from '@/core/session/use-api'

/**
 * Who can have a line: everybody of the PBX, in one long answer. It lies below the users, so that somebody who has just
 * joined is among them.
 */
export function lineProfilesQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...USERS_QUERY_KEY, pbxId, 'profiles'],
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, paginate: false, subject_type: VoipProfileType.User } as const
      const options = { signal, timeout: 60_000 }
      return takeAnswer(await getApiFamilies().voipProfiles.list(query, options)).results
    },
  })
}

/** The phones on which the line's person has the app. */
export function mobileDevicesQuery(pbxId: number, lineId: number) {
  return queryOptions({
    queryKey: [...keyOfExtensions(pbxId), 'mobileDevices', lineId],
    queryFn: async ({ signal }) =>
      takeAnswer(await getApiFamilies().extensions.getMobileDevices(lineId, {}, { signal })).results,
  })
}
