import { QueryClientProvider, useInfiniteQuery } from '@tanstack/react-query'
import { act, renderHook, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { afterEach, expect, it, vi } from 'vitest'
import {
  addOrReplaceInCachedLists,
  createInfiniteListQuery,
  refetchTopOfInfiniteList,
  removeFromCachedLists,
  replaceInCachedLists,
  updateRecordInCachedLists,
} from './paged-list'
import { queryClient } from './query-client'

const KEY = ['letters', 7]
const PAGE_SIZE = 10

interface Letter {
  id: number
  isRead?: boolean
}

let letters: Letter[] = []
const fetchPage = vi.fn(async (offset: number) => ({
  count: letters.length,
  next: offset + PAGE_SIZE < letters.length ? `?offset=${offset + PAGE_SIZE}` : null,
  previous: null,
  results: letters.slice(offset, offset + PAGE_SIZE),
}))

afterEach(() => queryClient.clear())

const count = (from: number, to: number) =>
  Array.from({ length: from - to + 1 }, (_, index) => ({ id: from - index }))

/** Renders a list, newest first, and loads the given number of pages. */
async function openList(pages: number, { isAppendOnly = false } = {}) {
  letters = count(100, 1)
  const { result } = renderHook(
    () => useInfiniteQuery(createInfiniteListQuery<Letter>({ queryKey: KEY, fetchPage, isAppendOnly })),
    {
      wrapper: ({ children }: { children: ReactNode }) => (
        <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
      ),
    },
  )
  await waitFor(() => expect(result.current.data).toHaveLength(PAGE_SIZE))
  for (let page = 1; page < pages; page++) await act(() => result.current.fetchNextPage())
  await waitFor(() => expect(result.current.data).toHaveLength(pages * PAGE_SIZE))
  fetchPage.mockClear()
  return result
}

it.each<[string, () => void, Letter[], Letter[]]>([
  ['three records are added', () => letters.unshift(...count(103, 101)), count(103, 51), count(103, 41)],
  [
    'the third record is deleted',
    () => letters.splice(2, 1),
    [...count(100, 99), ...count(97, 51)],
    [...count(100, 99), ...count(97, 41)],
  ],
  [
    'more records are added than a refetch loads',
    () => letters.unshift(...count(150, 101)),
    count(150, 131),
    count(150, 121),
  ],
])(
  'contains each record exactly once when %s while the user scrolls',
  async (_what, change, refreshed, more) => {
    const result = await openList(5)
    change()
    await act(() => result.current.refetch())
    await waitFor(() => expect(result.current.data).toEqual(refreshed))
    expect(fetchPage).toHaveBeenCalledTimes(2)
    await act(() => result.current.fetchNextPage())
    await waitFor(() => expect(result.current.data).toEqual(more))
  },
)

it.each([1, 2, 4])('keeps all %i pages of an append-only list', async pages => {
  const result = await openList(pages, { isAppendOnly: true })
  const oldest = 101 - pages * PAGE_SIZE
  for (const latest of [103, 108]) {
    letters.unshift(...count(latest, letters.length + 1))
    await act(() => refetchTopOfInfiniteList(KEY))
    await waitFor(() => expect(result.current.data).toEqual(count(latest, oldest)))
  }
  await act(() => result.current.fetchNextPage())
  await waitFor(() => expect(result.current.data).toEqual(count(108, oldest - PAGE_SIZE)))
})

it('shows the latest version of a record, whichever page contained it', async () => {
  const result = await openList(3)
  const readLetter = (id: number) => result.current.data?.filter(letter => letter.id === id)
  // Letter 71 moves to the next page, and 75 from the third page to the top.
  letters.splice(
    letters.findIndex(({ id }) => id === 75),
    1,
  )
  letters.unshift({ id: 75, isRead: true }, { id: 101 })
  letters[letters.findIndex(({ id }) => id === 71)] = { id: 71, isRead: true }
  await act(() => result.current.fetchNextPage())
  await waitFor(() => expect(readLetter(71)).toEqual([{ id: 71, isRead: true }]))
  await act(() => result.current.refetch())
  await waitFor(() => expect(result.current.data?.[0]).toEqual({ id: 75, isRead: true }))
  expect(readLetter(75)).toHaveLength(1)
})

it('keeps a change that was made while the next page was in flight', async () => {
  const result = await openList(1)
  await act(async () => {
    const nextPage = result.current.fetchNextPage()
    removeFromCachedLists(KEY, 98)
    await nextPage
  })
  await waitFor(() => expect(result.current.data).toEqual([...count(100, 99), ...count(97, 81)]))
})

it('updates a changed record and removes a deleted one on any page', async () => {
  const result = await openList(3)
  act(() => {
    replaceInCachedLists(KEY, { id: 75, isRead: true })
    removeFromCachedLists(KEY, 98)
  })
  await waitFor(() => expect(result.current.data).toHaveLength(29))
  expect(result.current.data?.find(letter => letter.id === 75)).toEqual({ id: 75, isRead: true })
  expect(fetchPage).not.toHaveBeenCalled()
})

it('keeps a saved change when a pending page arrives', async () => {
  const result = await openList(1)
  await act(async () => {
    const more = result.current.fetchNextPage()
    await updateRecordInCachedLists<Letter>(KEY, 95, { isRead: true })
    await more
  })
  await waitFor(() => expect(result.current.data).toHaveLength(2 * PAGE_SIZE))
  expect(result.current.data?.find(letter => letter.id === 95)).toEqual({ id: 95, isRead: true })
})

it('adds a record to matching lists, at the top or at a given position', async () => {
  const result = await openList(3)
  const add = (letter: Letter, isBelow?: (other: Letter) => boolean, belongsTo = () => true) =>
    act(() => addOrReplaceInCachedLists(KEY, letter, belongsTo, isBelow))
  const readIds = () => result.current.data?.map(({ id }) => id)
  const loaded = readIds() ?? []
  add({ id: 101 }, undefined, () => false)
  add({ id: 75, isRead: true })
  await waitFor(() => expect(result.current.data?.[25]).toEqual({ id: 75, isRead: true }))
  expect(readIds()).toEqual(loaded)
  add({ id: 101 })
  add({ id: 85.5 }, ({ id }) => id < 85.5)
  // Letter 2.5 belongs on a page that isn't loaded.
  add({ id: 2.5 }, ({ id }) => id < 2.5)
  await waitFor(() => expect(readIds()).toEqual([101, ...loaded, 85.5].toSorted((a, b) => b - a)))
})
