import { InfiniteQueryObserver } from '@tanstack/react-query'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import type { MessageThread } from '@/core/service/messaging'
import { getLegacyApiClient } from '@/core/session/service-client'
import { infiniteThreadListQuery, refetchThread } from './thread-queries'

const PBX = 7

const createThread = (id: number, latestMessageId: number): MessageThread => ({
  id,
  message_group_id: 1,
  external_phone_number: '+12025550100',
  name: null,
  unread_message_count: 0,
  latest_message: { id: latestMessageId, body: '', direction: 'inbound', created_at: '' },
  created_at: '',
  updated_at: '',
})

it('lists each thread after many have received texts, with the latest text on top', async () => {
  let threads = Array.from({ length: 120 }, (_, index) => createThread(index, 120 - index))
  vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get').mockImplementation(async address => {
    const { pathname, searchParams } = new URL(address, 'https://api.vantri.example')
    const thread = threads.find(({ id }) => pathname === `/message-threads/${id}/`)
    const offset = Number(searchParams.get('offset'))
    const next = offset + 25 < threads.length ? `?offset=${offset + 25}` : null
    const page = { count: threads.length, next, previous: null, results: threads.slice(offset, offset + 25) }
    return { ok: true, status: 200, data: thread ?? page } as never
  })
  const filter = { search: '', groupId: 0, isUnreadOnly: false }
  const list = new InfiniteQueryObserver(queryClient, infiniteThreadListQuery(PBX, filter))
  const close = list.subscribe(() => {})
  const getThreads = () => list.getCurrentResult().data
  await list.refetch()
  for (let page = 0; page < 3; page++) await list.fetchNextPage()

  const receiveText = (id: number) => {
    const latest = Math.max(...threads.map(({ latest_message }) => latest_message?.id ?? 0))
    threads = [createThread(id, latest + 1), ...threads.filter(thread => thread.id !== id)]
  }
  receiveText(90)
  await refetchThread(PBX, 90)
  expect(
    getThreads()
      ?.slice(0, 2)
      .map(({ id }) => id),
  ).toEqual([90, 0])

  for (let id = 1; id < 90; id += 2) receiveText(id)
  for (let id = 2; id < 30; id += 2) receiveText(id)
  await list.refetch()
  for (let page = 0; page < 9; page++) await list.fetchNextPage()
  expect(getThreads()).toEqual(threads)
  close()
  queryClient.clear()
})
