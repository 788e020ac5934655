import { queryOptions } from '@tanstack/react-query'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { getApiFamilies } from '@/core/session/use-api'

/** Creates the query for the transcript of a call. `isNotFoundError` recognizes the error if there is none. */
export function callTranscriptQuery(pbxId: number, callId: number) {
  return queryOptions({
    queryKey: ['callTranscript', pbxId, callId],
    queryFn: async ({ signal }) => {
      const { calls } = getApiFamilies()
      const [found] = unwrapResponse(
        await calls.findCallTranscriptByCallId(pbxId, callId, { signal }),
      ).results
      const report = found && unwrapResponse(await calls.getCallTranscript(found.id, { signal })).data
      // The service also has records of transcriptions without a result.
      if (!report?.Transcript) throw Object.assign(new Error('could not find transcript'), { status: 404 })
      return report
    },
    // A transcript never changes.
    staleTime: Number.POSITIVE_INFINITY,
    retry: false,
  })
}
