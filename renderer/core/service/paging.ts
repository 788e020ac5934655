import type { ApiResponse } from '../http/api-response'

/** How the service answers with a list. `next` and `previous` are addresses with an `offset`. */
export interface Page<Entry> {
  count: number
  next: string | null
  previous: string | null
  results: Entry[]
}

/** What every list may be asked for. */
export interface ListQuery {
  limit?: number | undefined
  offset?: number | undefined
  search?: string | undefined
  ordering?: string | undefined
}

export interface ListOptions<Entry> {
  /** The service's own name for the list, where that isn't `results`. */
  name?: string
  /** Fills in the fields that an entry may lack. Returns nothing for an entry that is useless without them. */
  complete?: (entry: Entry) => Entry | undefined
}

/** Turns each form in which the service may send a list into a page. */
export function readPage<Entry>(
  response: ApiResponse<unknown>,
  { name = 'results', complete = entry => entry }: ListOptions<Entry> = {},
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
  // Without `next`, the count tells whether more entries follow.
  const counted = entries.length > 0 && end < count ? `?offset=${end}` : null
  const { next = counted, previous } = body
  return {
    ...response,
    data: {
      results: entries.map(complete).filter(entry => entry !== undefined),
      count,
      next: toAddress(next),
      previous: toAddress(previous),
    },
  }
}

const toAddress = (value: unknown) => (typeof value === 'string' ? value : null)

/** Nothing on the last page. */
export function nextPageOffset(page: Pick<Page<unknown>, 'next'>): number | undefined {
  return readOffset(page.next)
}

/** Nothing on the first page. */
export function previousPageOffset(page: Pick<Page<unknown>, 'previous'>): number | undefined {
  return readOffset(page.previous)
}

function readOffset(address: string | null): number | undefined {
  if (!address) return undefined
  const query = address.slice(address.indexOf('?') + 1)
  return Number(new URLSearchParams(query).get('offset') ?? 0)
}

/**
 * Returns the entries of successive pages, each once and as the later page has it: entries that are added between two
 * requests push others onto the next page.
 */
export function joinPages<Entry extends { id: number | string }>(
  pages: readonly Pick<Page<Entry>, 'results'>[],
): Entry[] {
  const entries = new Map<number | string, Entry>()
  for (const page of pages) {
    for (const entry of page.results) entries.set(entry.id, entry)
  }
  return [...entries.values()]
}

/** All entries of a list, each once, however many answers that takes. */
export async function collectPages<Entry extends { id: number | string }>(
  fetchPage: (offset: number) => Promise<Pick<Page<Entry>, 'next' | 'results'>>,
): Promise<Entry[]> {
  let entries: Entry[] = []
  for (let offset = 0; ; ) {
    const page = await fetchPage(offset)
    const known = entries.length
    entries = joinPages([{ results: entries }, page])
    // A list that doesn't go on would be asked for ever.
    if (!page.next || entries.length === known) return entries
    offset += page.results.length
  }
}
