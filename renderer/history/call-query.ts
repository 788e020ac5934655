// One call of the history by its id, for whoever shows it beside the list or elsewhere.
import { queryOptions } from '@tanstack/react-query'
import { findInCachedLists, updateCachedEntry } from '@/core/cache/paged-list'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { createOtherPbxError } from '@/core/records/pbx-records'
import type { CallRecord } from '@/core/service/calls'
import { getApiFamilies } from '@/core/session/use-api'

export const keyOfCallLists = (pbxId: number) => ['calls', pbxId, 'lists']

/** Fills in the PBX of a call that comes without one: only the calls of one PBX are requested. */
export function completePbx(call: CallRecord, pbxId: number): CallRecord {
  return { ...call, pbx: call.pbx ?? { id: pbxId } }
}

/** A call that is listed shows at once. One of another PBX counts as deleted: `isGone` tells both. */
export function callQuery(pbxId: number, callId: number) {
  return queryOptions({
    queryKey: ['calls', pbxId, callId],
    queryFn: async ({ signal }) => {
      const call = completePbx(
        unwrapResponse(await getApiFamilies().calls.getCall(callId, { signal })),
        pbxId,
      )
      if (call.pbx.id !== pbxId) throw createOtherPbxError()
      // Its row beside the details is to say the same, also when a colleague hangs up; the list may have been quicker.
      const listed = findInCachedLists<CallRecord>(keyOfCallLists(pbxId), callId)
      if (listed && listed.updated_at < call.updated_at) updateCachedEntry(keyOfCallLists(pbxId), call)
      return call
    },
    initialData: () => findInCachedLists<CallRecord>(keyOfCallLists(pbxId), callId),
    initialDataUpdatedAt: 0,
  })
}
