// The service finds a record by its id alone, also one of another PBX of the user. It must not be shown there.
import { queryClient } from '@/core/cache/query-client'
import type { ApiResponse } from '@/core/http/api-response'
import { takeAnswer } from '@/core/http/take-answer'
import type { Page } from '@/core/service/paging'

/** What contains records of a PBX. */
interface RecordContainer {
  kind: 'voicemailBox' | 'faxMachine' | 'messageGroup' | 'contactSource'
  id: number
  /** Requests the records in it, of this PBX alone. */
  fetchFirstRecord: () => Promise<ApiResponse<Page<unknown>>>
}

/** The error for a record of another PBX, which counts as deleted: `isGone` reads the status. */
export function createOtherPbxError(): Error {
  return Object.assign(new Error('The record belongs to another PBX.'), { status: 404 })
}

/** Throws unless the container of a record belongs to the PBX. Only lists tell: the records don't name their PBX. */
export async function assertBelongsToPbx(
  pbxId: number,
  { kind, id, fetchFirstRecord }: RecordContainer,
): Promise<void> {
  const isOfPbx = await queryClient.fetchQuery({
    queryKey: ['recordContainers', pbxId, kind, id],
    queryFn: async () => takeAnswer(await fetchFirstRecord()).results.length > 0,
    staleTime: ({ state }) => (state.data ? Number.POSITIVE_INFINITY : 0),
    // The query of the record retries.
    retry: false,
  })
  if (!isOfPbx) throw createOtherPbxError()
}
