import { afterEach, beforeEach, expect, it } from 'vitest'
import type { MessageThread, TextMessage, UserMessageGroup } from '@/core/service/messaging'
import type { Page } from '../../renderer/core/service/pagination'
import { sendRequestAs } from '../send-request-as'
import { type LocalService, startLocalService } from '../service'
import messageGroups from './message-groups'

let service: LocalService

beforeEach(async () => {
  service = await startLocalService()
})
afterEach(() => service.stop())

const countUnread = async (username: string) => {
  const { results }: Page<UserMessageGroup> = await sendRequestAs(
    service,
    username,
    'GET',
    '/message-groups/?pbx_id=7',
  )
  return results.map(group => group.unread_indicator_count)
}

it('finds threads by group, number and the unread texts of a user, the latest first', async () => {
  const id = service.get(messageGroups).receiveText({ text: 'Hello', from: '+12025560050' })
  const list = (query: string, username = 'anna'): Promise<Page<MessageThread>> =>
    sendRequestAs(service, username, 'GET', `/message-threads/?pbx_id=7&limit=3&${query}`)
  const { results, count } = await list('message_group_id=1')
  expect([count, results[0]]).toMatchObject([3_000, { id, latest_message: { body: 'Hello' } }])
  expect((await list('search=2025560050')).count).toBe(1)
  expect((await list('has_unread_messages=true')).count).toBe(4)
  await sendRequestAs(service, 'anna', 'PUT', `/message-threads/${id}/mark-as-read/`)
  expect((await list('has_unread_messages=true')).count).toBe(3)
  expect((await list('has_unread_messages=true', 'mia')).count).toBe(4)
  expect(await sendRequestAs(service, 'otto', 'GET', `/message-threads/${id}/`)).toBe(404)
})

it('counts the unread texts of each user, until they mark a group as read', async () => {
  expect(await countUnread('anna')).toEqual([2, 1])
  expect(await sendRequestAs(service, 'anna', 'PUT', '/message-groups/1/mark-as-read/')).toBe(204)
  expect(await countUnread('anna')).toEqual([0, 1])
  expect(await countUnread('mia')).toEqual([2, 1, 0])
  expect(await sendRequestAs(service, 'anna', 'PUT', '/message-groups/4/mark-as-read/')).toBe(404)
})

it('adds a text with an image to the existing thread of the number', async () => {
  const begin = (external_phone_number: string) =>
    sendRequestAs(service, 'anna', 'POST', '/message-threads/', { group_id: 1, external_phone_number })
  const thread = await begin('2025560050')
  expect(thread).toEqual(await begin('+12025560050'))
  const form = new FormData()
  form.append('thread_id', String(thread.id))
  form.append('file', new File(['picture'], 'smile.png', { type: 'image/png' }))
  const sent: TextMessage = await sendRequestAs(service, 'anna', 'POST', '/messages/', form)
  const read: Page<TextMessage> = await sendRequestAs(
    service,
    'mia',
    'GET',
    `/messages/?thread_id=${thread.id}&limit=1`,
  )
  expect(read.results).toMatchObject([{ id: sent.id, direction: 'outbound', sender_user_id: 1 }])
  const [file] = read.results[0]?.files ?? []
  expect(file?.mime_type).toBe('image/png')
  expect(await (await fetch(file?.url ?? '')).text()).toBe('picture')
})
