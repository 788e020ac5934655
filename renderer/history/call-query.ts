// The query for one call, which several pages use.
import { queryOptions } from '@tanstack/react-query'
import { findInCachedLists, replaceInCachedLists } from '@/core/cache/paged-list'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { createOtherPbxError } from '@/core/records/pbx-records'
import type { CallRecord } from '@/core/service/calls'
import { getApiFamilies } from '@/core/session/use-api'

/** Returns the start of the query keys of all call lists of a PBX. */
export const getCallListsKeyPrefix = (pbxId: number) => ['calls', pbxId, 'lists']

/** Adds the PBX to a call if the response doesn't contain it. Each request is for the calls of a single PBX. */
export function addMissingPbxToCall(call: CallRecord, pbxId: number): CallRecord {
  return { ...call, pbx: call.pbx ?? { id: pbxId } }
}

/**
 * Creates the query for one call. A call from a cached list is shown immediately. For calls that were deleted or
 * belong to another PBX, `isNotFoundError` recognizes the error.
 */
export function callQuery(pbxId: number, callId: number) {
  return queryOptions({
    queryKey: ['calls', pbxId, callId],
    queryFn: async ({ signal }) => {
      const call = addMissingPbxToCall(
        unwrapResponse(await getApiFamilies().calls.getCall(callId, { signal })),
        pbxId,
      )
      if (call.pbx.id !== pbxId) throw createOtherPbxError()
      // Updates the row in the list as well, unless the list already has a newer version.
      const listed = findInCachedLists<CallRecord>(getCallListsKeyPrefix(pbxId), callId)
      if (listed && listed.updated_at < call.updated_at)
        replaceInCachedLists(getCallListsKeyPrefix(pbxId), call)
      return call
    },
    initialData: () => findInCachedLists<CallRecord>(getCallListsKeyPrefix(pbxId), callId),
    initialDataUpdatedAt: 0,
  })
}
