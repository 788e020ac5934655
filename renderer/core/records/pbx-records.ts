// The service finds a record by its id, even if it belongs to another PBX of the user. Pages of the current PBX must
// not show such a record.
import { queryClient } from '@/core/cache/query-client'
import type { ApiResponse } from '@/core/http/api-response'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { Page } from '@/core/service/pagination'

/** A container of records that belongs to a PBX. */
interface RecordContainer {
  kind: 'voicemailBox' | 'faxMachine' | 'messageGroup' | 'contactSource'
  id: number
  /** Requests a list of at most one record in the container, limited to the PBX. */
  fetchFirstRecord: () => Promise<ApiResponse<Page<unknown>>>
}

/**
 * Creates the error for a record of another PBX. Because of its status 404, `isNotFoundError` treats it like a missing
 * record.
 */
export function createOtherPbxError(): Error {
  return Object.assign(new Error('The record belongs to another PBX.'), { status: 404 })
}

/**
 * Rejects unless the container of a record belongs to the PBX. Records don't contain a PBX id, so this requests a list
 * of the container's records. The result is cached if the container belongs to the PBX.
 */
export async function assertContainerBelongsToPbx(
  pbxId: number,
  { kind, id, fetchFirstRecord }: RecordContainer,
): Promise<void> {
  const belongsToPbx = await queryClient.fetchQuery({
    queryKey: ['recordContainers', pbxId, kind, id],
    queryFn: async () => unwrapResponse(await fetchFirstRecord()).results.length > 0,
    staleTime: ({ state }) => (state.data ? Number.POSITIVE_INFINITY : 0),
    // The query that calls this function retries.
    retry: false,
  })
  if (!belongsToPbx) throw createOtherPbxError()
}
