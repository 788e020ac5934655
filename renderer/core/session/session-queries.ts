// Queries for the lists that load with the session. Components use the same queries, so each list loads only once when
// the app starts. The requests have no abort signal: a component that unmounts would also abort them for the session.
import { queryOptions, skipToken } from '@tanstack/react-query'
import { EXTENSIONS_KEY_PREFIX, USERS_KEY_PREFIX } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { ApiFamilies } from '@/core/service/api-families'
import { ExtensionType } from '@/core/service/extension-records'
import type { Extension } from '@/core/service/extensions'
import { fetchAllListPages } from '@/core/service/pagination'

const MAX_ENTRIES = 999

/** Creates the query for the names of all users of a PBX. */
export function allUserNamesQuery(api: ApiFamilies, pbxId: number) {
  return queryOptions({
    queryKey: [...USERS_KEY_PREFIX, pbxId],
    queryFn: async () => {
      const query = { pbx_id: pbxId, limit: MAX_ENTRIES, ordering: 'full_name' }
      return unwrapResponse(await api.users.listSelect(query)).results
    },
  })
}

/** Creates the query for the signed-in user's extensions: their lines, and the voicemail boxes that they can access. */
export function ownExtensionsQuery(api: ApiFamilies, pbxId: number | undefined) {
  return queryOptions({
    queryKey: [...EXTENSIONS_KEY_PREFIX, pbxId, 'own'],
    queryFn: pbxId ? () => fetchOwnExtensions(api, pbxId) : skipToken,
  })
}

export async function fetchOwnExtensions(api: ApiFamilies, pbxId: number): Promise<Extension[]> {
  const query = { pbx_id: pbxId, limit: MAX_ENTRIES, ordering: 'name' }
  return fetchAllListPages(async offset =>
    unwrapResponse(await api.extensions.listLegacy({ ...query, ...(offset > 0 && { offset }) })),
  )
}

export function filterLineExtensions(extensions: readonly Extension[]): Extension[] {
  return extensions.filter(({ type }) => type === ExtensionType.Line)
}
