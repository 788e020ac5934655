// Queries for switchboards: extensions with a document that defines where their calls go.
import { queryOptions } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import { SWITCHBOARDS_KEY_PREFIX } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { allExtensionsQuery } from '@/core/records/extensions'
import { allMessageGroupsQuery } from '@/core/records/message-groups'
import { allPhoneNumbersQuery } from '@/core/records/phone-numbers'
import { schedulesWithIdAndUuidQuery } from '@/core/records/schedules'
import { soundClipsQuery } from '@/core/records/sound-clips'
import { getApiFamilies } from '@/core/session/use-api'

const MAX_SWITCHBOARDS = 10_000
/** Returning to the page causes a focus and a visibility event, but only one of them should refetch. */
const STALE_TIME_MS = 750

const getSwitchboardsQueryKey = (pbxId: number) => [...SWITCHBOARDS_KEY_PREFIX, pbxId]

/** Creates the query for a list that contains the date of each switchboard's last change. */
export function switchboardUpdateDatesQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...getSwitchboardsQueryKey(pbxId), 'list'],
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, limit: MAX_SWITCHBOARDS }
      return unwrapResponse(await getApiFamilies().switchboard.listSwitchboards(query, { signal })).results
    },
  })
}

/** Thrown if the service responds with another switchboard than the one that was requested. */
export class WrongSwitchboardError extends Error {}

/**
 * Creates the query for one switchboard. It is refetched whenever the user returns to the page, because a colleague may
 * have saved the switchboard.
 */
export function switchboardQuery(pbxId: number, extensionDialPlan: number) {
  return queryOptions({
    queryKey: [...getSwitchboardsQueryKey(pbxId), extensionDialPlan],
    queryFn: async ({ signal }) => {
      const switchboard = unwrapResponse(
        await getApiFamilies().switchboard.getSwitchboard(extensionDialPlan, { signal }),
      )
      const { extension_dial_plan: id } = switchboard
      if (Number(id) !== extensionDialPlan) throw new WrongSwitchboardError(`This is the switchboard ${id}.`)
      return switchboard
    },
    staleTime: STALE_TIME_MS,
    refetchOnMount: 'always',
  })
}

/** Refetches the lists from which the nodes on the page select records, however recent they are. */
export function refetchSelectableRecords(pbxId: number): void {
  const queries = [
    allExtensionsQuery(pbxId),
    allMessageGroupsQuery(pbxId),
    allPhoneNumbersQuery(pbxId),
    schedulesWithIdAndUuidQuery(pbxId),
    soundClipsQuery(pbxId),
  ]
  for (const { queryKey } of queries) {
    void queryClient.refetchQueries({ queryKey, exact: true, type: 'active' }, { cancelRefetch: false })
  }
}
