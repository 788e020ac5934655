import { renderHook, waitFor } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import type { ReactNode } from 'react'
import { MemoryRouter } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { mockShell } from '@/core/desktop/mock-shell'
import { RealtimeEventType, type RealtimeMessage } from '@/core/service/realtime-frames'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { WebSocketService } from '@/telephony/realtime/web-socket-service'
import type { QueuedText } from '../../../bridge/queued-text'
import { infiniteThreadListQuery } from './thread-queries'
import { useHandleReceivedTexts } from './use-handle-received-texts'

const OWN_GROUP = { id: 1, name: 'Front desk', phone_numbers: [], unread_indicator_count: 0 }

let sendEvent = (_event: RealtimeMessage) => {}
vi.spyOn(WebSocketService.current, 'subscribe').mockImplementation(listener => {
  sendEvent = listener
  return () => {}
})
const transport = getLegacyApiClient().getHttpTransport()
interface StoredThread {
  latestId: number
  unread: number
  /** The status of the next responses, instead of 200. */
  errors?: number[]
}

/** The threads as the mocked service stores them. */
let threads: Record<number, StoredThread> = {}
let notifications: string[] = []

class FakeNotification {
  static permission = 'granted'
  onclick = () => {}
  onclose = () => {}
  close() {}
  constructor(_title: string, { body = '' }: NotificationOptions) {
    notifications.push(body)
  }
}

beforeEach(() => {
  threads = { 5: { latestId: 50, unread: 0 }, 6: { latestId: 60, unread: 0 } }
  notifications = []
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
  vi.stubGlobal('Notification', FakeNotification)
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  vi.spyOn(transport, 'get').mockImplementation((async (path: string) => {
    if (path.startsWith('/message-groups/')) return { ok: true, status: 200, data: { results: [OWN_GROUP] } }
    const id = Number(/^\/message-threads\/(\d+)\/$/.exec(path)?.[1])
    const thread = threads[id]
    if (!thread) return { ok: true, status: 200, data: { results: [{ id: 1 }] } }
    const status = thread.errors?.shift() ?? 200
    return { ok: status === 200, status, data: createResponse(id, thread) }
  }) as never)
})
afterEach(() => {
  queryClient.clear()
  vi.unstubAllGlobals()
  Reflect.deleteProperty(navigator, 'locks')
})

function createResponse(id: number, { latestId, unread }: StoredThread) {
  const latest_message = { id: latestId, body: `Text ${latestId}`, direction: 'inbound' }
  return { id, name: `Thread ${id}`, message_group_id: 1, unread_message_count: unread, latest_message }
}

const addText = (threadId: number, latestId: number, thread: Partial<StoredThread> = {}) =>
  Object.assign(threads[threadId] ?? {}, { latestId, unread: 1, ...thread })
const reportText = (threadId: number, messageId: number, groupId = OWN_GROUP.id) =>
  sendEvent({
    eventType: RealtimeEventType.MessageReceived,
    eventId: messageId,
    payload: { threadId, text: `Text ${messageId}`, group: { id: groupId } },
  })
const reportThread = (id: number) =>
  sendEvent({ eventType: RealtimeEventType.ThreadUpdated, payload: { id } })

const waitForLatestMessage = (threadId: number, id: number) =>
  waitFor(() =>
    expect(queryClient.getQueryData(['messageThreads', 7, threadId])).toMatchObject({
      latest_message: { id },
    }),
  )

async function openPage() {
  renderHook(useHandleReceivedTexts, {
    wrapper: ({ children }: { children: ReactNode }) => <MemoryRouter>{children}</MemoryRouter>,
  })
  await waitFor(() => expect(queryClient.isFetching()).toBe(0))
}

/** Opens the page in the desktop app. Returns functions that read and empty the popup. */
async function openDesktopPage() {
  const variables: { MessageQueue: QueuedText[] } = { MessageQueue: [] }
  mockShell({ variables, responses: { 'get-main-is-focused': false } })
  await openPage()
  return {
    readPopup: () => variables.MessageQueue.map(({ _id }) => _id),
    dismissTexts: () => {
      variables.MessageQueue = []
    },
  }
}

it.each<[string, { thread?: Partial<StoredThread>; groupId?: number; lock?: string }, string[]]>([
  ['an unread text', {}, ['Text 51']],
  ['a text that was read on another device', { thread: { unread: 0 } }, []],
  ['a text in a thread that is open in another tab', { lock: 'vantri-open-thread 5' }, []],
  ['a text whose thread cannot be fetched', { thread: { errors: [503, 503, 503] } }, ['Text 51']],
  ['a text of another group', { thread: { errors: [404] }, groupId: 2 }, []],
])('shows notifications for unread texts only: %s', async (_what, { thread, groupId, lock }, expected) => {
  const locks = { query: async () => ({ held: [{ name: lock }] }) }
  Object.defineProperty(navigator, 'locks', { configurable: true, value: locks })
  await openPage()
  addText(5, 51, thread)
  reportText(5, 51, groupId)
  addText(6, 61)
  reportText(6, 61)
  await waitFor(() => expect(notifications.toSorted()).toEqual([...expected, 'Text 61']), { timeout: 8_000 })
})

it('shows no notification for earlier texts that were read elsewhere if a thread cannot be fetched', async () => {
  await openPage()
  for (const messageId of [51, 52]) {
    addText(5, messageId, { unread: 0 })
    reportText(5, messageId)
    await waitForLatestMessage(5, messageId)
  }
  addText(5, 53, { errors: [404] })
  reportText(5, 53)
  await waitFor(() => expect(notifications).toEqual(['Text 53']))
})

it('adds texts to the popup of a hidden window, also if requests fail', async () => {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  const { readPopup } = await openDesktopPage()
  addText(5, 51, { errors: [503] })
  reportText(5, 51)
  await waitFor(() => expect(readPopup()).toEqual(['51']))
  addText(6, 61)
  reportText(6, 61)
  await waitFor(() => expect(readPopup()).toEqual(['51', '61']))
})

it('adds a text to the popup once, whether it is reported before or after its thread is updated', async () => {
  const { readPopup, dismissTexts } = await openDesktopPage()
  reportText(5, 51)
  await waitForLatestMessage(5, 50)
  addText(5, 51)
  reportThread(5)
  await waitFor(() => expect(readPopup()).toEqual(['51']))
  dismissTexts()
  reportThread(5)
  addText(6, 61)
  reportThread(6)
  await waitForLatestMessage(6, 61)
  reportText(6, 61)
  await waitFor(() => expect(readPopup()).toEqual(['61']))
})

it('removes texts from the popup after all were marked as read', async () => {
  const { readPopup } = await openDesktopPage()
  for (const [threadId, messageId] of [
    [5, 51],
    [6, 61],
  ] as const) {
    addText(threadId, messageId)
    reportText(threadId, messageId)
  }
  await waitFor(() => expect(readPopup()).toEqual(['51', '61']))
  addText(5, 51, { unread: 0 })
  sendEvent({ eventType: RealtimeEventType.GroupUpdated, payload: { id: 1 } })
  await waitFor(() => expect(readPopup()).toEqual(['61']))
})

it.each([
  ['the thread of another text', /^.message-threads.5/],
  ['the message groups', /^.message-groups/],
  ['the list of threads', /^.message-threads.*limit=25/],
])('shows a notification at once while a request for %s gets no response', async (_what, lostPath) => {
  await openPage()
  const respond = vi.mocked(transport.get).getMockImplementation()
  const countLost = vi.fn(() => new Promise(() => {}))
  vi.mocked(transport.get).mockImplementation(((path: string) =>
    lostPath.test(path) ? countLost() : respond?.(path)) as never)
  const threadList = infiniteThreadListQuery(7, { search: '', groupId: 0, isUnreadOnly: false })
  void queryClient.prefetchInfiniteQuery(threadList)
  addText(5, 51)
  reportText(5, 51)
  await waitFor(() => expect(countLost).toHaveBeenCalled())
  addText(6, 61)
  reportText(6, 61)
  await waitFor(() => expect(notifications).toContain('Text 61'))
})
