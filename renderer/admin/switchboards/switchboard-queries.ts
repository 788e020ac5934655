// The switchboards of a PBX: extensions of their own type, each with the document that says where its calls go.
import { queryOptions } from '@tanstack/react-query'
import { SWITCHBOARDS_QUERY_KEY } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { getApiFamilies } from '@/core/session/use-api'

const MOST_AT_ONCE = 10_000
/** Focus and visibility come in pairs: one of them asks. */
const FRESH_MS = 750

const keyOfSwitchboards = (pbxId: number) => [...SWITCHBOARDS_QUERY_KEY, pbxId]

/** When each was changed last. */
export function switchboardsQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...keyOfSwitchboards(pbxId), 'list'],
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, limit: MOST_AT_ONCE }
      return unwrapResponse(await getApiFamilies().switchboard.listSwitchboards(query, { signal })).results
    },
  })
}

/** The service has responded with another switchboard than the one that was requested. */
export class OtherSwitchboardError extends Error {}

/** Refetched whenever the user returns to the page: a colleague may have saved it. */
export function switchboardQuery(pbxId: number, extensionDialPlan: number) {
  return queryOptions({
    queryKey: [...keyOfSwitchboards(pbxId), extensionDialPlan],
    queryFn: async ({ signal }) => {
      const switchboard = unwrapResponse(
        await getApiFamilies().switchboard.getSwitchboard(extensionDialPlan, { signal }),
      )
      const { extension_dial_plan: id } = switchboard
      if (Number(id) !== extensionDialPlan) throw new OtherSwitchboardError(`This is the switchboard ${id}.`)
      return switchboard
    },
    staleTime: FRESH_MS,
    refetchOnMount: 'always',
  })
}
