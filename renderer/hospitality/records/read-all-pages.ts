import type { ApiResponse } from '@/core/http/api-response'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { nextPageOffset, type Page } from '@/core/service/paging'

/**
 * All entries of a list, each once: the first page tells how many more there are, which are then read side by side.
 */
export async function readAllPages<Entry extends { uuid: string }>(
  limit: number,
  fetchPage: (query: { limit: number; offset: number }) => Promise<ApiResponse<Page<Entry>>>,
): Promise<Entry[]> {
  const { results, count, ...first } = unwrapResponse(await fetchPage({ limit, offset: 0 }))
  // The service may give less at once than it was asked for.
  const size = results.length
  if (size === 0) return results
  const offsets: number[] = []
  for (let offset = nextPageOffset(first) ?? count; offset < count; offset += size) offsets.push(offset)
  const others = await Promise.all(offsets.map(offset => fetchPage({ limit: size, offset })))
  const all = [results, ...others.map(answer => unwrapResponse(answer).results)].flat()
  // Whatever came in meanwhile has pushed some onto the next page.
  return [...new Map(all.map(entry => [entry.uuid, entry])).values()]
}
