import { queryOptions } from '@tanstack/react-query'
import { USERS_KEY_PREFIX } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { getExtensionsKeyPrefix } from '@/core/records/extensions'
import { VoipProfileType } from '@/core/service/voip-profiles'
import { getApiFamilies } from '@/core/session/use-api'

/**
 * Creates the query for the users who can have a line: all users of the PBX, in one large response. The ids are those
 * of their VoIP profiles. The key begins with the key of the users, so it is refetched when a user is added.
 */
export function assignableUserProfilesQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...USERS_KEY_PREFIX, pbxId, 'profiles'],
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, paginate: false, subject_type: VoipProfileType.User } as const
      const options = { signal, timeout: 60_000 }
      return unwrapResponse(await getApiFamilies().voipProfiles.list(query, options)).results
    },
  })
}

/** Creates the query for the mobile devices on which the user of the line has the app. */
export function mobileDevicesQuery(pbxId: number, lineId: number) {
  return queryOptions({
    queryKey: [...getExtensionsKeyPrefix(pbxId), 'mobileDevices', lineId],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().extensions.getMobileDevices(lineId, {}, { signal })).results,
  })
}
