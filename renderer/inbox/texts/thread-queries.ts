// Queries and mutations for the threads of a PBX.
import { type QueryKey, queryOptions, useMutation } from '@tanstack/react-query'
import { isNotFoundError } from '@/core/cache/failures'
import {
  addOrReplaceInCachedLists,
  createInfiniteListQuery,
  findInCachedLists,
  removeFromCachedLists,
  replaceInCachedLists,
} from '@/core/cache/paged-list'
import { queryClient, refetchWithRetries, waitForPendingQueries } from '@/core/cache/query-client'
import { retry } from '@/core/http/retry'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { Logger } from '@/core/logging/logger'
import { assertContainerBelongsToPbx } from '@/core/records/pbx-records'
import type { MessageThread } from '@/core/service/messaging'
import { getApiFamilies } from '@/core/session/use-api'
import { refetchOwnMessageGroups } from './message-groups'
import { invalidateAllMessages, isMessageLoaded, refetchMessages } from './message-queries'
import { isThreadOpen } from './open-thread'
import { hasUnfetchedMessages } from './received-texts'

const logger = new Logger('MessageThreadsViewModelLogger')

export interface ThreadFilter {
  search: string
  /** 0 for all groups of the user. */
  groupId: number
  isUnreadOnly: boolean
}

const threadsQueryKey = (pbxId: number) => ['messageThreads', pbxId]
const threadListsQueryKey = (pbxId: number) => [...threadsQueryKey(pbxId), 'lists']
const threadQueryKey = (pbxId: number, threadId: number) => [...threadsQueryKey(pbxId), threadId]

export function infiniteThreadListQuery(pbxId: number, filter: ThreadFilter) {
  const { search, groupId, isUnreadOnly } = filter
  return createInfiniteListQuery<MessageThread>({
    queryKey: [...threadListsQueryKey(pbxId), filter],
    keepsPreviousRecords: true,
    fetchPage: async (offset, signal) => {
      const parameters = { pbxId, offset, search, groupId: groupId || undefined }
      const page = unwrapResponse(
        await getApiFamilies().messaging.getMessageThreads(
          { ...parameters, hasUnreadMessages: isUnreadOnly || undefined },
          { signal },
        ),
      )
      reportEmptyThreads(pbxId, groupId, page.results)
      return page
    },
    // Threads without messages are hidden, so it is enough that their values are unique.
    getSortKey: ({ id, latest_message }) => latest_message?.id ?? Number.MAX_SAFE_INTEGER - id,
  })
}

/** Logs threads without messages, which stay unnoticed because the lists hide them. */
function reportEmptyThreads(pbxId: number, groupId: number, threads: MessageThread[]): void {
  const empty = threads.filter(thread => !thread.latest_message).map(({ id }) => id)
  if (empty.length === 0) return
  logger.warn(`Found ${empty.length} empty threads in group: ${groupId} for PBX: ${pbxId}`, { empty })
}

/**
 * Creates the query for one thread. It starts with the data from the cached lists. A thread of another PBX is treated as
 * deleted, so `isNotFoundError` recognizes both cases.
 */
export function threadQuery(pbxId: number, threadId: number) {
  return queryOptions({
    queryKey: threadQueryKey(pbxId, threadId),
    queryFn: async ({ signal }) => {
      const { getMessageThread, getMessageThreads } = getApiFamilies().messaging
      const thread = unwrapResponse(await getMessageThread(threadId, { signal }))
      if (!findInCachedLists(threadListsQueryKey(pbxId), threadId)) {
        const groupId = thread.message_group_id
        await assertContainerBelongsToPbx(pbxId, {
          kind: 'messageGroup',
          id: groupId,
          fetchFirstRecord: () => getMessageThreads({ pbxId, groupId, limit: 1 }),
        })
      }
      return thread
    },
    initialData: () => findInCachedLists<MessageThread>(threadListsQueryKey(pbxId), threadId),
    initialDataUpdatedAt: 0,
  })
}

/**
 * Refetches a thread and updates the cached lists with it, and refetches its messages if the latest one isn't cached.
 * Resolves to undefined if the thread can't be fetched.
 */
export async function refetchThread(pbxId: number, threadId: number): Promise<MessageThread | undefined> {
  try {
    const thread = await refetchWithRetries(threadQuery(pbxId, threadId))
    // The pending request of a list must not delay the notification of a new text.
    void updateCachedThreadLists(pbxId, thread)
    const hasNewMessage =
      !hasUnfetchedMessages(threadId) && !isMessageLoaded(pbxId, threadId, thread.latest_message)
    if (hasNewMessage) void refetchMessages(pbxId, threadId)
    return thread
  } catch (failure) {
    if (isNotFoundError(failure)) removeFromCachedLists(threadListsQueryKey(pbxId), threadId)
    return undefined
  }
}

/** Invalidates all threads of a PBX and their messages. */
export function invalidateThreadsAndMessages(pbxId: number): void {
  void queryClient.invalidateQueries({ queryKey: threadsQueryKey(pbxId) })
  invalidateAllMessages(pbxId)
}

async function updateCachedThreadLists(pbxId: number, thread: MessageThread): Promise<void> {
  const listsKey = threadListsQueryKey(pbxId)
  const isFetching = queryClient.isFetching({ queryKey: listsKey }) > 0
  if (isFetching) await waitForPendingQueries(listsKey)
  addOrReplaceInCachedLists(listsKey, thread, key => matchesFilter(readFilter(key), thread))
  // Only the service knows which threads a search finds.
  void queryClient.invalidateQueries({
    queryKey: listsKey,
    predicate: ({ queryKey }) => isFetching || Boolean(readFilter(queryKey)?.search),
  })
}

function readFilter(listKey: QueryKey): ThreadFilter | undefined {
  const filter = listKey.at(-1)
  const isFilter = (part: unknown): part is ThreadFilter => typeof part === 'object'
  return isFilter(filter) ? filter : undefined
}

function matchesFilter(filter: ThreadFilter | undefined, thread: MessageThread): boolean {
  if (!filter || filter.search) return false
  const matchesGroup = filter.groupId === 0 || filter.groupId === thread.message_group_id
  return matchesGroup && (!filter.isUnreadOnly || thread.unread_message_count > 0)
}

/** Marks a thread as read that the user is looking at. Repeats failed requests, and rejects if all fail. */
export function markOpenThreadRead(pbxId: number, threadId: number): Promise<void> {
  return retry(async () => {
    // The request would also mark texts that have arrived since the user left the thread.
    if (!isThreadOpen(threadId)) return
    const queryKey = threadQueryKey(pbxId, threadId)
    const getThread = () => queryClient.getQueryData<MessageThread>(queryKey)
    const latestId = getThread()?.latest_message?.id
    unwrapResponse(await getApiFamilies().messaging.markMessageThreadAsRead(threadId))
    const thread = getThread()
    // The service may have received a new text after it handled the request.
    if (!thread || thread.latest_message?.id !== latestId) return
    const read = { ...thread, unread_message_count: 0 }
    queryClient.setQueryData(queryKey, read)
    replaceInCachedLists(threadListsQueryKey(pbxId), read)
  })
}

export function useRenameThread(pbxId: number, threadId: number) {
  return useMutation({
    mutationFn: async (name: string) =>
      unwrapResponse(await getApiFamilies().messaging.updateThreadName(threadId, name)),
    onSuccess: () => refetchThread(pbxId, threadId),
  })
}

/** Marks all groups with unread messages as read. Fails if the service rejects one of the requests. */
export function useMarkAllThreadsRead(pbxId: number) {
  return useMutation({
    mutationFn: async () => {
      const { messaging } = getApiFamilies()
      const { results: groups } = unwrapResponse(await messaging.getMessageGroups(pbxId))
      const unread = groups.filter(({ unread_indicator_count }) => unread_indicator_count > 0)
      const responses = await Promise.all(unread.map(({ id }) => messaging.markMessageGroupAsRead(id)))
      for (const response of responses) unwrapResponse(response)
    },
    onSettled: () => {
      void refetchOwnMessageGroups(pbxId)
      invalidateThreadsAndMessages(pbxId)
    },
  })
}
