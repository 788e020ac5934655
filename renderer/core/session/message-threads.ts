// Text messages by thread, and the beginning of a new one.
import { skipToken, useMutation, useQuery } from '@tanstack/react-query'
import type { QueryChoices } from '@/core/cache/query-client'
import type { ApiResponse } from '@/core/http/api-response'
import { takeAnswer } from '@/core/http/take-answer'
import { Logger } from '@/core/logging/logger'
import type { ApiFamilies } from '@/core/service/api-families'
import type { Message, MessageThread } from '@/core/service/messaging'
import { sendMessage } from './send-message'
import { useApi } from './use-api'

const logger = new Logger('messagingQueriesLogger')

interface ThreadFilter {
  pbxId: number | undefined
  offset?: number
  search?: string
  /** All groups of the user when 0. */
  groupId?: number
  hasUnreadMessages?: boolean
}

export function useMessageThreads(filter: ThreadFilter, options?: QueryChoices) {
  const { messaging } = useApi()
  const { pbxId, offset = 0, search = '', groupId, hasUnreadMessages } = filter
  return useQuery({
    retry: false,
    ...options,
    queryKey: ['messageThreads', pbxId ?? 0, offset, search, groupId, hasUnreadMessages],
    queryFn: async ({ signal }) =>
      takeAnswer(
        await messaging.getMessageThreads(
          { pbxId, offset, search, groupId: groupId || undefined, hasUnreadMessages },
          { signal },
        ),
      ),
  })
}

/** Without a thread nothing is asked for. */
export function useMessageThread(threadId: number | undefined, options?: QueryChoices) {
  const { messaging } = useApi()
  return useQuery({
    retry: false,
    ...options,
    queryKey: ['messageThread', { threadId }],
    queryFn: threadId
      ? async ({ signal }) => takeAnswer(await messaging.getMessageThread(threadId, { signal }))
      : skipToken,
  })
}

/** The latest messages first. Without a thread nothing is asked for. */
export function useThreadMessages(
  threadId: number | undefined,
  { offset, limit }: { offset?: number; limit?: number } = {},
  options?: QueryChoices,
) {
  const { messaging } = useApi()
  return useQuery({
    retry: false,
    ...options,
    queryKey: ['threadMessages', threadId, offset, limit],
    queryFn: threadId
      ? async ({ signal }) =>
          takeAnswer(
            await messaging.getMessages(
              { threadId, ...(offset && { offset }), ...(limit && { limit }) },
              { signal },
            ),
          )
      : skipToken,
  })
}

interface NewThread {
  groupId: number
  externalPhoneNumber: string
  name?: string
  message?: { body?: string; file?: File }
}

interface CreatedThread {
  threadResult: MessageThread
  /** Present when a first message was to be sent; not ok when it failed but the thread was there before. */
  messageResult?: ApiResponse<Message>
}

interface CreateThreadOptions {
  onSuccess?: (created: CreatedThread) => void
  onError?: (error: unknown) => void
}

/** Begins a thread, with a first message if one is given. An empty thread is never left behind. */
export function useCreateThread({ onSuccess, onError }: CreateThreadOptions = {}) {
  const { messaging } = useApi()
  return useMutation({
    mutationFn: (thread: NewThread) => createThread(messaging, thread),
    onSuccess: created => onSuccess?.(created),
    onError: error => onError?.(error),
  })
}

async function createThread(
  messaging: ApiFamilies['messaging'],
  { message, ...thread }: NewThread,
): Promise<CreatedThread> {
  const threadResult = takeAnswer(await messaging.createThread(thread))
  if (!message) return { threadResult }
  const threadId = threadResult.id
  const messageResult = await sendMessage(messaging, { threadId, ...message })
  if (messageResult.ok) return { threadResult, messageResult }

  const firstMessage = await messaging.getMessages({ threadId, limit: 1 })
  if (!firstMessage.ok) {
    logger.warn('Failed to check if thread is empty', { threadId, error: firstMessage.problem })
    throw messageResult
  }
  // The service gave the thread that the group already had with this number: that one stays.
  if (firstMessage.data.count > 0) return { threadResult, messageResult }

  logger.error('Message creation failed, deleting thread', undefined, {
    threadId,
    problem: messageResult.problem,
  })
  const deletion = await messaging.deleteThread(threadId)
  if (!deletion.ok) {
    logger.error(`Failed to delete thread after message creation failed. ThreadId: ${threadId}`)
  }
  throw messageResult
}
