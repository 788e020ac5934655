import { QueryObserver } from '@tanstack/react-query'
import { afterEach, expect, it, vi } from 'vitest'
import { queryClient } from './query-client'
import { updateCachedRecord } from './saved-record'

afterEach(() => queryClient.clear())

it('refetches a saved record, and keeps the change if an older response arrives or the refetch fails', async () => {
  const queryKey = ['group', 1]
  const fetchGroup = vi.fn().mockResolvedValueOnce({ id: 1, name: 'Desk' })
  const observer = new QueryObserver<{ name: string }>(queryClient, {
    queryKey,
    queryFn: fetchGroup,
    retry: false,
  })
  const renderedNames: unknown[] = []
  const unsubscribe = observer.subscribe(({ data }) => renderedNames.push(data?.name))
  await vi.waitFor(() => expect(renderedNames.at(-1)).toBe('Desk'))

  let respond = (_record: object) => {}
  fetchGroup.mockReturnValueOnce(new Promise(resolve => (respond = resolve)))
  void observer.refetch()
  const refetched = { id: 1, name: 'Front desk', warnings: [] }
  fetchGroup.mockResolvedValueOnce(refetched)
  await updateCachedRecord(queryKey, { name: 'Front desk' })
  expect(renderedNames.at(-1)).toBe('Front desk')
  respond({ id: 1, name: 'Desk' })
  await vi.waitFor(() => expect(queryClient.getQueryData(queryKey)).toEqual(refetched))
  fetchGroup.mockRejectedValueOnce(new Error('no response'))
  await queryClient.invalidateQueries({ queryKey })
  unsubscribe()
  expect(queryClient.getQueryData(queryKey)).toEqual(refetched)
})
