// Infinite lists, which load more pages while the user scrolls. By default, TanStack Query refetches all loaded pages,
// and shows records twice if new ones shift them to the next page. Here, a refetch only loads the top of the list, and
// each record is shown once.
import {
  type InfiniteData,
  infiniteQueryOptions,
  type QueryKey,
  replaceEqualDeep,
} from '@tanstack/react-query'
import { mergePageEntries, type Page } from '@/core/service/pagination'
import { queryClient, waitForPendingQueries } from './query-client'

/** The number of pages that a refetch loads. In append-only lists, only the first page can have changed. */
const getRefetchedPageCount = (isAppendOnly: boolean): number => (isAppendOnly ? 1 : 2)

interface PageStart {
  number: number
  offset: number
}

interface Identified {
  id: number | string
}

type LoadedPages<Entry> = InfiniteData<Page<Entry>, PageStart>

interface PagedListOptions<Entry> {
  queryKey: QueryKey
  fetchPage: (offset: number, signal: AbortSignal) => Promise<Page<Entry>>
  /**
   * Records never change or disappear, and new ones are added on top. Everything that was loaded then stays in the
   * list, however many new records push it down.
   */
  isAppendOnly?: boolean
}

/** Pages as the service sent them. Pages that a change of the cache has written are not among them. */
const fetchedPages = new WeakSet<object>()

/** Creates options for `useInfiniteQuery`, whose `data` is then an array of all loaded records. */
export function createInfiniteListQuery<Entry extends Identified>({
  queryKey,
  fetchPage,
  isAppendOnly = false,
}: PagedListOptions<Entry>) {
  const refetchedPageCount = getRefetchedPageCount(isAppendOnly)
  return infiniteQueryOptions({
    queryKey,
    queryFn: async ({ client, pageParam: { number, offset }, signal }) => {
      const known = client.getQueryData<LoadedPages<Entry>>(queryKey)?.pages[number]
      if (number >= refetchedPageCount && known) return known
      const page = await fetchPage(offset, signal)
      fetchedPages.add(page)
      return page
    },
    initialPageParam: { number: 0, offset: 0 },
    // The offset is counted, not read from `next`, because deletions may have shifted the following records.
    getNextPageParam: (last: Page<Entry>, all: Page<Entry>[]): PageStart | undefined =>
      last.next ? { number: all.length, offset: countEntries(all) } : undefined,
    select: selectEntries<Entry>,
    structuralSharing: (previous, next) =>
      replaceEqualDeep(
        previous,
        isLoadedPages<Entry>(previous) && isLoadedPages<Entry>(next)
          ? mergeResponse(previous, next, isAppendOnly)
          : next,
      ),
  })
}

const entryCounts = new WeakMap<object, number>()

/** Returns the number of loaded records. Cached, because `getNextPageParam` runs on every render. */
function countEntries(pages: Page<Identified>[]): number {
  const count = entryCounts.get(pages) ?? mergePageEntries(pages).length
  entryCounts.set(pages, count)
  return count
}

function selectEntries<Entry extends Identified>({ pages }: LoadedPages<Entry>): Entry[] {
  return mergePageEntries(pages)
}

/**
 * Returns the pages to store instead of `previous`. `next` has one more page, a refetched top, or a change that was
 * written to the cache.
 */
function mergeResponse<Entry extends Identified>(
  previous: LoadedPages<Entry>,
  next: LoadedPages<Entry>,
  isAppendOnly: boolean,
): LoadedPages<Entry> {
  const added = next.pages.slice(previous.pages.length)
  if (added.length > 0) {
    // The other pages of `next` are as they were when the next page was requested, and may have changed since.
    return { ...next, pages: updateCopies([...previous.pages, ...added], added) }
  }
  const top = next.pages.slice(0, getRefetchedPageCount(isAppendOnly))
  return top.every(page => fetchedPages.has(page)) ? replaceTop(previous, next, isAppendOnly) : next
}

/** Joins the refetched top of a list with what was loaded below it, including records that are now below the top. */
function replaceTop<Entry extends Identified>(
  previous: LoadedPages<Entry>,
  next: LoadedPages<Entry>,
  isAppendOnly: boolean,
): LoadedPages<Entry> {
  const refetchedPageCount = getRefetchedPageCount(isAppendOnly)
  const top = next.pages.slice(0, refetchedPageCount)
  const below = next.pages.slice(refetchedPageCount)
  const last = top.pop()
  if (!last || (below.length === 0 && !isAppendOnly)) return next
  const topEntries = mergePageEntries([...top, last])
  const previousTopEntries = mergePageEntries(previous.pages.slice(0, refetchedPageCount))
  const knownIds = new Set(mergePageEntries(previous.pages).map(({ id }) => id))
  const lastKnown = topEntries.findLast(({ id }) => knownIds.has(id))
  // Unknown records lie between the new top and the other pages. Scrolling loads them.
  if (!lastKnown) return { pages: [...top, last], pageParams: next.pageParams.slice(0, refetchedPageCount) }
  const topIds = new Set(topEntries.map(({ id }) => id))
  const index = previousTopEntries.findIndex(({ id }) => id === lastKnown.id)
  const shiftedEntries =
    index < 0 ? [] : previousTopEntries.slice(index + 1).filter(({ id }) => !topIds.has(id))
  return {
    ...next,
    pages: updateCopies(
      [...top, { ...last, results: [...last.results, ...shiftedEntries] }, ...below],
      [...top, last],
    ),
  }
}

/** Replaces records that are also on the `latest` pages by their version there. */
function updateCopies<Entry extends Identified>(
  pages: Page<Entry>[],
  latest: readonly Page<Entry>[],
): Page<Entry>[] {
  const entries = new Map(mergePageEntries(latest).map(entry => [entry.id, entry]))
  return pages.map(page =>
    page.results.some(({ id }) => entries.has(id))
      ? { ...page, results: page.results.map(entry => entries.get(entry.id) ?? entry) }
      : page,
  )
}

/** Replaces a changed record in all cached lists whose key starts with `listsKey`. */
export function replaceInCachedLists<Entry extends Identified>(listsKey: QueryKey, changed: Entry): void {
  editLists<Entry>(listsKey, entries => entries.map(entry => (entry.id === changed.id ? changed : entry)))
}

/**
 * Applies a saved change to a record in all cached lists whose key starts with `listsKey`. A pending response may be
 * older, so the change is applied again after that response.
 */
export async function updateRecordInCachedLists<Entry extends Identified>(
  listsKey: QueryKey,
  id: Entry['id'],
  change: Partial<Entry>,
): Promise<void> {
  const applyChange = () => {
    const known = findInCachedLists<Entry>(listsKey, id)
    if (known) replaceInCachedLists(listsKey, { ...known, ...change })
  }
  applyChange()
  await waitForPendingQueries(listsKey)
  applyChange()
}

/**
 * Replaces a record in all cached lists whose key starts with `listsKey`. If `belongsTo` returns true for a list that
 * doesn't contain the record, adds it above the first record for which `isBelow` returns true, by default at the top.
 */
export function addOrReplaceInCachedLists<Entry extends Identified>(
  listsKey: QueryKey,
  changed: Entry,
  belongsTo: (listKey: QueryKey) => boolean,
  isBelow = (_entry: Entry) => true,
): void {
  replaceInCachedLists(listsKey, changed)
  for (const [key, data] of queryClient.getQueriesData({ queryKey: listsKey })) {
    if (!isLoadedPages<Entry>(data) || !belongsTo(key)) continue
    if (mergePageEntries(data.pages).some(({ id }) => id === changed.id)) continue
    queryClient.setQueryData(key, { ...data, pages: insertEntry(data.pages, changed, isBelow) })
  }
}

function insertEntry<Entry>(
  pages: Page<Entry>[],
  added: Entry,
  isBelow: (entry: Entry) => boolean,
): Page<Entry>[] {
  const last = pages.at(-1)
  // If the record belongs on a page that isn't loaded yet, scrolling loads it.
  const target = pages.find(({ results }) => results.some(isBelow)) ?? (last?.next ? undefined : last)
  return pages.map(page => {
    if (page !== target) return page
    const index = page.results.findIndex(isBelow)
    return { ...page, results: page.results.toSpliced(index < 0 ? page.results.length : index, 0, added) }
  })
}

/** Refetches the top of a list after a change on the service. Waits for pending responses, which may be older. */
export async function refetchTopOfInfiniteList(listKey: QueryKey): Promise<void> {
  await waitForPendingQueries(listKey)
  await queryClient.invalidateQueries({ queryKey: listKey, exact: true })
}

/**
 * Removes a record from all cached lists whose key starts with `listsKey`. Returns a function that restores the
 * previous lists.
 */
export function removeFromCachedLists(listsKey: QueryKey, id: number | string): () => void {
  const previous = queryClient.getQueriesData({ queryKey: listsKey })
  editLists(listsKey, entries => entries.filter(entry => entry.id !== id))
  return () => {
    for (const [key, data] of previous) queryClient.setQueryData(key, data)
  }
}

/** Finds a record in the cached lists whose key starts with `listsKey`. */
export function findInCachedLists<Entry extends Identified>(
  listsKey: QueryKey,
  id: number | string,
): Entry | undefined {
  for (const [, data] of queryClient.getQueriesData({ queryKey: listsKey })) {
    const found = isLoadedPages<Entry>(data) && mergePageEntries(data.pages).find(entry => entry.id === id)
    if (found) return found
  }
  return undefined
}

function editLists<Entry extends Identified>(listsKey: QueryKey, edit: (entries: Entry[]) => Entry[]): void {
  queryClient.setQueriesData({ queryKey: listsKey }, (data: unknown) =>
    isLoadedPages<Entry>(data)
      ? { ...data, pages: data.pages.map(page => ({ ...page, results: edit(page.results) })) }
      : data,
  )
}

function isLoadedPages<Entry>(data: unknown): data is LoadedPages<Entry> {
  return typeof data === 'object' && data !== null && 'pages' in data && 'pageParams' in data
}
