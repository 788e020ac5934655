import type { ApiResponse } from '@/core/http/api-response'

/** A page of a list. `next` and `previous` are URLs with an `offset`. */
export interface Page<Entry> {
  count: number
  next: string | null
  previous: string | null
  results: Entry[]
}

/** Query parameters that all lists support. */
export interface ListQueryParams {
  limit?: number | undefined
  offset?: number | undefined
  search?: string | undefined
  ordering?: string | undefined
}

/** How `parseListResponse` reads a response. */
export interface ListParsingOptions<Entry> {
  /** The field that contains the list. Defaults to `results`. */
  name?: string
  /** Adds missing fields to an entry. Returns undefined to remove an entry that is useless without them. */
  complete?: (entry: Entry) => Entry | undefined
}

/** Converts the response to a list request to a page. The service sends lists in several formats. */
export function parseListResponse<Entry>(
  response: ApiResponse<unknown>,
  { name = 'results', complete = entry => entry }: ListParsingOptions<Entry> = {},
  offset = 0,
): ApiResponse<Page<Entry>> {
  if (!response.ok) return response
  const { data } = response
  if (typeof data !== 'object') return { ...response, ok: false, problem: 'UNKNOWN_ERROR' }
  const body: Record<string, unknown> = Array.isArray(data) ? { results: data } : { ...data }
  const list = body[name] ?? body.results
  const entries: Entry[] = Array.isArray(list) ? list.filter(Boolean) : []
  const end = offset + entries.length
  const count = typeof body.count === 'number' ? body.count : end
  // If `next` is missing, the count shows whether more entries follow.
  const nextFromCount = entries.length > 0 && end < count ? `?offset=${end}` : null
  const { next = nextFromCount, previous } = body
  return {
    ...response,
    data: {
      results: entries.map(complete).filter(entry => entry !== undefined),
      count,
      next: toUrl(next),
      previous: toUrl(previous),
    },
  }
}

const toUrl = (value: unknown) => (typeof value === 'string' ? value : null)

/** Returns undefined for the last page. */
export function nextPageOffset(page: Pick<Page<unknown>, 'next'>): number | undefined {
  return readOffset(page.next)
}

/** Returns undefined for the first page. */
export function previousPageOffset(page: Pick<Page<unknown>, 'previous'>): number | undefined {
  return readOffset(page.previous)
}

function readOffset(url: string | null): number | undefined {
  if (!url) return undefined
  const query = url.slice(url.indexOf('?') + 1)
  return Number(new URLSearchParams(query).get('offset') ?? 0)
}

/** Fetches all pages of a list and returns each entry once. */
export async function fetchAllListPages<Entry extends { id: number | string }>(
  fetchPage: (offset: number) => Promise<Pick<Page<Entry>, 'next' | 'results'>>,
): Promise<Entry[]> {
  const entries = new Map<number | string, Entry>()
  for (let offset = 0; ; ) {
    const page = await fetchPage(offset)
    const previousCount = entries.size
    for (const entry of page.results) entries.set(entry.id, entry)
    // A page without new entries ends the loop, even if the service always sends a `next`.
    if (!page.next || entries.size === previousCount) return [...entries.values()]
    offset += page.results.length
  }
}
