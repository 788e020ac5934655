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

/** The entries of successive pages, each once: whatever comes in meanwhile pushes some onto the next page. */
export function joinPages<Entry extends { id: number | string }>(
  pages: readonly Pick<Page<Entry>, 'results'>[],
): Entry[] {
  const entries = new Map<number | string, Entry>()
  for (const page of pages) {
    for (const entry of page.results) if (!entries.has(entry.id)) entries.set(entry.id, entry)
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
