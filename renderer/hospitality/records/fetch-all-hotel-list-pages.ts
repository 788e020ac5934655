import type { ApiResponse } from '@/core/http/api-response'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { nextPageOffset, type Page } from '@/core/service/pagination'

/**
 * Fetches all pages of a list and removes duplicates. The first page contains the total count, and the others are
 * then fetched in parallel.
 */
export async function fetchAllHotelListPages<Entry extends { uuid: string }>(
  limit: number,
  fetchPage: (query: { limit: number; offset: number }) => Promise<ApiResponse<Page<Entry>>>,
): Promise<Entry[]> {
  const { results, count, ...first } = unwrapResponse(await fetchPage({ limit, offset: 0 }))
  // The service may return fewer entries per page than requested.
  const size = results.length
  if (size === 0) return results
  const offsets: number[] = []
  for (let offset = nextPageOffset(first) ?? count; offset < count; offset += size) offsets.push(offset)
  const otherPages = await Promise.all(offsets.map(offset => fetchPage({ limit: size, offset })))
  const all = [results, ...otherPages.map(response => unwrapResponse(response).results)].flat()
  // A new entry may have moved an older one to the next page, which then appears on both pages.
  return [...new Map(all.map(entry => [entry.uuid, entry])).values()]
}
