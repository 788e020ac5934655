// The query for one call, which several pages use.
import { queryOptions } from '@tanstack/react-query'
import { findInCachedLists, replaceInCachedLists } from '@/core/cache/paged-list'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { createOtherPbxError } from '@/core/records/pbx-records'
import type { CallRecord } from '@/core/service/calls'
import { getApiFamilies } from '@/core/session/use-api'

export const callListsQueryKey = (pbxId: number) => ['calls', pbxId, 'lists']

/** Fills in the PBX of a call that comes without one: only the calls of one PBX are requested. */
export function addMissingCallPbx(call: CallRecord, pbxId: number): CallRecord {
  return { ...call, pbx: call.pbx ?? { id: pbxId } }
}

/**
 * Creates the query for one call. One that is listed shows at once. One of another PBX counts as deleted: `isNotFoundError`
 * recognizes both.
 */
export function callQuery(pbxId: number, callId: number) {
  return queryOptions({
    queryKey: ['calls', pbxId, callId],
    queryFn: async ({ signal }) => {
      const call = addMissingCallPbx(
        unwrapResponse(await getApiFamilies().calls.getCall(callId, { signal })),
        pbxId,
      )
      if (call.pbx.id !== pbxId) throw createOtherPbxError()
      // Updates the row in the list as well, unless the list already has a newer version.
      const listed = findInCachedLists<CallRecord>(callListsQueryKey(pbxId), callId)
      if (listed && listed.updated_at < call.updated_at) replaceInCachedLists(callListsQueryKey(pbxId), call)
      return call
    },
    initialData: () => findInCachedLists<CallRecord>(callListsQueryKey(pbxId), callId),
    initialDataUpdatedAt: 0,
  })
}
