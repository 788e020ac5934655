import { QueryObserver } from '@tanstack/react-query'
import { afterEach, expect, it, vi } from 'vitest'
import { queryClient } from './query-client'
import { updateCachedRecord } from './saved-record'

afterEach(() => queryClient.clear())

it('keeps a saved change when an older response arrives or a refetch fails', async () => {
  const queryKey = ['group', 1]
  const ask = vi.fn().mockResolvedValueOnce({ id: 1, name: 'Desk' })
  const observer = new QueryObserver<{ name: string }>(queryClient, { queryKey, queryFn: ask, retry: false })
  const drawn: unknown[] = []
  const stop = observer.subscribe(({ data }) => drawn.push(data?.name))
  await vi.waitFor(() => expect(drawn.at(-1)).toBe('Desk'))

  let answer = (_record: object) => {}
  ask.mockReturnValueOnce(new Promise(resolve => (answer = resolve)))
  void observer.refetch()
  await updateCachedRecord(queryKey, { name: 'Front desk' })
  expect(drawn.at(-1)).toBe('Front desk')
  answer({ id: 1, name: 'Desk' })
  await new Promise(resolve => setTimeout(resolve))
  ask.mockRejectedValueOnce(new Error('no answer'))
  await queryClient.invalidateQueries({ queryKey })
  stop()
  expect(queryClient.getQueryData(queryKey)).toEqual({ id: 1, name: 'Front desk' })
})
