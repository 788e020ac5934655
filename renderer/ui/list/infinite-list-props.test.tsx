import { QueryClient, QueryClientProvider, useInfiniteQuery } from '@tanstack/react-query'
import { act, render, renderHook, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import type { ReactNode } from 'react'
import { afterEach, expect, it, vi } from 'vitest'
import { getInfiniteListProps } from './infinite-list-props'
import { ScrollingList } from './scrolling-list'

const PAGE_SIZE = 10
const fetchRows = vi.fn<(first: number) => Promise<number[]>>()
const renderRow = (_index: number, row: number) => `Row ${row}`

const useRows = () =>
  useInfiniteQuery({
    queryKey: ['rows'],
    queryFn: ({ pageParam }) => fetchRows(pageParam),
    initialPageParam: 0,
    getNextPageParam: (_last, pages) => (pages.length < 2 ? PAGE_SIZE : undefined),
    retry: false,
  })

function Rows() {
  const list = useRows()
  return (
    <ScrollingList
      itemData={list.data?.pages.flat() ?? []}
      onBuildItemContent={renderRow}
      {...getInfiniteListProps(list)}
    />
  )
}

function useRowsWithListProps() {
  const list = useRows()
  return { list, listProps: getInfiniteListProps(list) }
}

afterEach(() => void fetchRows.mockReset())

it('shows that the next page failed to load, and requests it again', async () => {
  fetchRows.mockImplementation(async first => {
    if (first === PAGE_SIZE && fetchRows.mock.calls.length === 2) throw new Error('away')
    return Array.from({ length: PAGE_SIZE }, (_, index) => first + index)
  })
  render(
    <QueryClientProvider client={new QueryClient()}>
      <Rows />
    </QueryClientProvider>,
  )
  expect((await screen.findByRole('alert')).textContent).toContain('Something went wrong')
  expect(screen.getByText('Row 9')).toBeTruthy()
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }))
  await vi.waitFor(() => expect(screen.queryByRole('alert')).toBeNull())
  expect(fetchRows.mock.calls).toEqual([[0], [PAGE_SIZE], [PAGE_SIZE]])
})

it('loads the next page after a pending refetch, and loses neither', async () => {
  fetchRows.mockResolvedValueOnce([1])
  const client = new QueryClient()
  const { result } = renderHook(useRowsWithListProps, {
    wrapper: ({ children }: { children: ReactNode }) => (
      <QueryClientProvider client={client}>{children}</QueryClientProvider>
    ),
  })
  await vi.waitFor(() => expect(result.current.list.data?.pages).toEqual([[1]]))
  let respond = (_rows: number[]) => {}
  fetchRows.mockReturnValueOnce(new Promise(resolve => (respond = resolve))).mockResolvedValueOnce([3])
  act(() => void result.current.list.refetch())
  await vi.waitFor(() => expect(result.current.list.isFetching).toBe(true))
  act(() => result.current.listProps.onEndReached())
  respond([1, 2])
  await vi.waitFor(() => expect(result.current.list.data?.pages).toEqual([[1, 2], [3]]))
})
