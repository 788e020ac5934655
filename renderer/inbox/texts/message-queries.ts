// Queries for the messages of a thread, and changes to their cache.
import { getDefaultStore } from 'jotai'
import {
  addOrReplaceInCachedLists,
  createInfiniteListQuery,
  findInCachedLists,
  refetchTopOfInfiniteList,
} from '@/core/cache/paged-list'
import { queryClient } from '@/core/cache/query-client'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { TextMessage } from '@/core/service/messaging'
import { getApiFamilies } from '@/core/session/use-api'
import { userSessionDataAtom } from '@/core/session/user-session-record'

const FIRST_PAGE_SIZE = 25

const pbxMessagesQueryKey = (pbxId: number) => ['threadMessages', pbxId]
const messagesQueryKey = (pbxId: number, threadId: number) => [...pbxMessagesQueryKey(pbxId), threadId]

/** Creates the query for the messages of a thread, newest first. */
export function infiniteMessageListQuery(pbxId: number, threadId: number) {
  return createInfiniteListQuery<TextMessage>({
    queryKey: messagesQueryKey(pbxId, threadId),
    isAppendOnly: true,
    fetchPage: async (offset, signal) =>
      unwrapResponse(
        await getApiFamilies().messaging.getMessages(
          { threadId, offset, ...(offset === 0 && { limit: FIRST_PAGE_SIZE }) },
          { signal },
        ),
      ),
  })
}

interface MessageFileReference {
  pbxId: number
  threadId: number
  messageId: number
  /** Identifies the file, since phones give every image the same name. */
  fileIndex: number
}

/** Fetches a message again and returns the URL of its file, which the service signs for each response. */
export async function fetchMessageFileUrl(reference: MessageFileReference): Promise<string | undefined> {
  const { pbxId, threadId, messageId, fileIndex } = reference
  const loaded = queryClient.getQueryData(infiniteMessageListQuery(pbxId, threadId).queryKey)
  const position = loaded?.pages[0]?.results.findIndex(({ id }) => id === messageId) ?? 0
  // Messages received since the list was loaded have moved this one further down.
  const range = { offset: Math.max(0, position), limit: FIRST_PAGE_SIZE }
  const response = await getApiFamilies().messaging.getMessages({ threadId, ...range })
  const message = response.ok ? response.data.results.find(({ id }) => id === messageId) : undefined
  return message?.files?.[fileIndex]?.url
}

/** Fetches the newest messages of a thread. Older ones that are loaded stay. */
export function refetchMessages(pbxId: number, threadId: number): Promise<void> {
  return refetchTopOfInfiniteList(messagesQueryKey(pbxId, threadId))
}

/** Adds a sent message to the cached messages of its thread. */
export function addCachedMessage(pbxId: number, threadId: number, message: TextMessage): void {
  addOrReplaceInCachedLists(messagesQueryKey(pbxId, threadId), message, () => true)
}

/** Returns the id of the newest cached message, or fetches it if none are cached. 0 for a thread without messages. */
export async function getOrFetchLatestMessageId(pbxId: number, threadId: number): Promise<number> {
  const loaded = queryClient.getQueryData(infiniteMessageListQuery(pbxId, threadId).queryKey)
  const page =
    loaded?.pages[0] ?? unwrapResponse(await getApiFamilies().messaging.getMessages({ threadId, limit: 1 }))
  return page.results[0]?.id ?? 0
}

interface SentText {
  threadId: number
  body: string
  file?: File | undefined
}

/**
 * Returns the latest messages of a thread that the user has sent with this content. `createdBefore` is in milliseconds
 * since 1970.
 */
export async function fetchMatchingSentMessages(
  { threadId, body, file }: SentText,
  createdBefore: number,
): Promise<TextMessage[]> {
  const { results } = unwrapResponse(await getApiFamilies().messaging.getMessages({ threadId }))
  const ownId = Number(getDefaultStore().get(userSessionDataAtom).sessionUser?.id)
  return results.filter(
    message =>
      message.direction === 'outbound' &&
      Date.parse(message.created_at) <= createdBefore &&
      [ownId, undefined, null].includes(message.sender_user_id) &&
      collapseSpaces(message.body) === collapseSpaces(body) &&
      // The service may change the name of a file, for example if it contains spaces.
      Boolean(message.files?.length) === Boolean(file),
  )
}

/** Form data is sent with different line breaks than the text contains. */
function collapseSpaces(text: string | null): string {
  return (text ?? '').replace(/\s+/g, ' ').trim()
}

/** Invalidates the messages of all threads of a PBX. */
export function invalidateAllMessages(pbxId: number): void {
  void queryClient.invalidateQueries({ queryKey: pbxMessagesQueryKey(pbxId) })
}

/** Returns true also for `null`, the latest message of an empty thread. */
export function isMessageLoaded(pbxId: number, threadId: number, message: TextMessage | null): boolean {
  return (
    !message || findInCachedLists<TextMessage>(messagesQueryKey(pbxId, threadId), message.id) !== undefined
  )
}
