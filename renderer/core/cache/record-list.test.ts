import { act, renderHook } from '@testing-library/react'
import { expect, it } from 'vitest'
import { useClientSideRecordList } from './record-list'

const query = { data: true, error: null, errorUpdateCount: 0, refetch: async () => ({ isError: false }) }
const readText = ({ name }: { name: string }) => name
const people = Array.from({ length: 26 }, (_, index) => ({ id: index, name: `José ${index + 1}` }))

it('searches and paginates a complete list, and returns to the previous page when the last one is empty', () => {
  const { result, rerender } = renderHook(
    ({ records }) => useClientSideRecordList({ query, records, readText }),
    { initialProps: { records: people } },
  )
  const list = () => result.current
  act(() => list().setPage(2))
  expect(list().rows).toEqual([people[25]])
  act(() => list().setSearch(' jose 2'))
  expect(list()).toMatchObject({ page: 1, total: 8, rows: [people[1], people[19], ...people.slice(20)] })

  act(() => list().setSearch(''))
  act(() => list().setPage(2))
  rerender({ records: people.slice(1) })
  expect(list()).toMatchObject({ page: 1, total: 25 })
})
