import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act, renderHook, waitFor } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import type { ReactNode } from 'react'
import { beforeEach, expect, it, vi } from 'vitest'
import { Logger } from '@/core/logging/logger'
import { useInfiniteExtensions, usePbxLineExtensions } from './extensions'
import { getLegacyApiClient } from './legacy-client'
import { useCreateThread, useMessageThread, useMessageThreads, useThreadMessages } from './message-threads'
import { userSessionDataAtom } from './user-session-record'

type Answer = [status: number, data?: unknown]

/** What the service answers to a method and path; 200 with an empty page unless told otherwise. */
const answers = new Map<string, Answer>()
const requests: string[] = []
const emptyPage = { count: 0, next: null, previous: null, results: [] }

const answer = (method: string) => async (address: string) => {
  requests.push(`${method} ${address}`)
  const [status, data = null] = answers.get(`${method} ${address.split('?')[0]}`) ?? [200, emptyPage]
  return status === 200 ? { ok: true, status, headers: {}, data } : { ok: false, status, data }
}
Object.assign(getLegacyApiClient().getHttpTransport(), {
  get: answer('get'),
  post: answer('post'),
  delete: answer('delete'),
})

beforeEach(() => {
  answers.clear()
  requests.length = 0
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7, sessionUser: { id: '12' } })
})

function renderQuery<Result>(hook: (id?: number) => Result) {
  const client = new QueryClient()
  return renderHook(hook, {
    wrapper: ({ children }: { children: ReactNode }) => (
      <QueryClientProvider client={client}>{children}</QueryClientProvider>
    ),
  })
}

it('lists extensions page after page', async () => {
  const next = 'https://api.vantri.example/extensions/?limit=100&offset=100'
  answers.set('get /extensions/', [200, { ...emptyPage, next, results: [{ id: 1 }] }])
  const { result } = renderQuery(() => useInfiniteExtensions({ type: 'Line', search: 'An' }))
  await waitFor(() => expect(result.current.hasNextPage).toBe(true))
  answers.set('get /extensions/', [200, { ...emptyPage, results: [{ id: 2 }] }])
  await act(() => result.current.fetchNextPage())
  await waitFor(() => expect(result.current.results).toEqual([{ id: 1 }, { id: 2 }]))
  expect(result.current.hasNextPage).toBe(false)
  expect(requests).toEqual([
    'get /extensions/?pbx_id=7&offset=0&limit=100&type=ExtensionLine&search=An',
    'get /extensions/?pbx_id=7&offset=100&limit=100&type=ExtensionLine&search=An',
  ])
})

it("finds everybody's lines, and never asks twice by itself", async () => {
  answers.set('get /extensions/select/', [503])
  const { result } = renderQuery(() => usePbxLineExtensions({ pbxId: 8, options: { retry: 3 } }))
  await waitFor(() => expect(result.current.isError).toBe(true))
  expect(requests).toEqual(['get /extensions/select/?pbx_id=8&type=ExtensionLine&limit=999'])
})

it('reads a thread and its messages once there is one', async () => {
  const { result, rerender } = renderQuery((id?: number) => [useMessageThread(id), useThreadMessages(id)])
  expect(requests).toEqual([])
  rerender(55)
  await waitFor(() => expect(result.current.every(query => query.isSuccess)).toBe(true))
  expect(requests).toEqual([
    'get /message-threads/55/',
    'get /messages/?thread_id=55&ordering=-id&offset=0&limit=50',
  ])
})

it('asks for threads of every group, and fails with the answer', async () => {
  answers.set('get /message-threads/', [500, { message: 'No.' }])
  const { result } = renderQuery(() => useMessageThreads({ pbxId: 7, groupId: 0 }))
  await waitFor(() => expect(result.current.error).toMatchObject({ status: 500, data: { message: 'No.' } }))
  expect(requests).toHaveLength(1)
  expect(requests[0]).not.toContain('group_id')
})

it.each([
  ['deletes a new thread whose first message is refused', 0, true],
  ['keeps the thread that was there before', 3, false],
])('%s', async (_, count, isDeleted) => {
  vi.spyOn(Logger.prototype, 'error').mockImplementation(() => {})
  answers.set('post /message-threads/', [200, { id: 55, group_id: 4 }])
  answers.set('post /messages/', [400, { message: 'Too long.' }])
  answers.set('get /messages/', [200, { ...emptyPage, count }])
  const onSuccess = vi.fn()
  const onError = vi.fn()
  const { result } = renderQuery(() => useCreateThread({ onSuccess, onError }))
  const thread = { groupId: 4, externalPhoneNumber: '+15550100111', message: { body: 'Hello' } }
  await act(() => result.current.mutateAsync(thread).catch(() => {}))

  expect(requests.includes('delete /message-threads/55/')).toBe(isDeleted)
  if (isDeleted) expect(onError).toHaveBeenCalledWith(expect.objectContaining({ status: 400 }))
  else {
    const created = { threadResult: { id: 55 }, messageResult: { ok: false, status: 400 } }
    expect(onSuccess.mock.calls).toMatchObject([[created]])
  }
})
