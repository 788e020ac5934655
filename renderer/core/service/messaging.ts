import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ListQuery, Page } from './paging'
import { createOperations, type Id } from './route'

/** An inbox for texts that several users share, with numbers of its own. */
export interface UserMessageGroup {
  id: number
  name: string
  phone_numbers: { number: string; number_for_display: string; is_primary_sms: boolean }[]
  /** The threads that this user has yet to read. */
  unread_indicator_count: number
}

export interface MessageThread {
  id: number
  group_id: number
}

export interface Message {
  id: number
}

interface ThreadQuery extends ListQuery {
  pbx_id?: number | undefined
  group_id?: number | undefined
  message_group_id?: number | undefined
  has_unread_messages?: boolean | undefined
  contact_id?: Id | undefined
}

interface ThreadSearch {
  pbxId?: number | undefined
  groupId?: number | undefined
  limit?: number | undefined
  offset?: number | undefined
  search?: string | undefined
  hasUnreadMessages?: boolean | undefined
  contactId?: Id | undefined
}

interface SnippetQuery extends ListQuery {
  pbx_id?: number | undefined
  scope?: 'user' | undefined
}

export interface MessagingRoutes {
  'GET /message-groups/': { query: { pbx_id?: number | undefined }; answer: Page<UserMessageGroup> }
  'GET /app/v1/message-groups/': { query: { pbx_id?: number | undefined } }
  'PUT /message-groups/{id}/mark-as-read/': unknown
  'GET /message-threads/': {
    query: ThreadQuery | { message_group_id: number; external_phone_number: string }
    answer: Page<MessageThread>
  }
  'POST /message-threads/': {
    body: { group_id: number; external_phone_number: string; name: string | undefined }
    /** The one that the group already has with this number, if there is one. */
    answer: MessageThread
  }
  'GET /message-threads/{id}/': { answer: MessageThread }
  'PUT /message-threads/{id}/': { body: { name: string } }
  'DELETE /message-threads/{id}/': unknown
  'PUT /message-threads/{id}/mark-as-read/': unknown
  'GET /messages/': { query: ListQuery & { thread_id: Id }; answer: Page<Message> }
  'POST /messages/': { body: FormData; answer: Message }
  'GET /message-snippets/': { query: SnippetQuery }
  'POST /message-snippets/': { body: object }
  'PUT /message-snippets/{id}/': { body: object }
  'DELETE /message-snippets/{id}/': unknown
}

export function createMessaging(transport: ApiTransport) {
  const { call, find, send } = createOperations<MessagingRoutes>(transport)
  return {
    getMessageGroups: (pbxId?: number, options?: RequestOptions) =>
      find('GET /message-groups/')({ pbx_id: pbxId }, options),
    getMessageGroupsV1: (pbxId?: number, options?: RequestOptions) =>
      find('GET /app/v1/message-groups/')({ pbx_id: pbxId }, options),
    markMessageGroupAsRead: call('PUT /message-groups/{id}/mark-as-read/'),

    getThreads: (groupId: number, externalPhoneNumber: string) =>
      find('GET /message-threads/')({
        message_group_id: groupId,
        external_phone_number: externalPhoneNumber,
      }),
    getMessageThread: call('GET /message-threads/{id}/'),
    getMessageThreads: (
      { limit = 25, offset = 0, pbxId, groupId, hasUnreadMessages, search, contactId }: ThreadSearch,
      options?: RequestOptions,
    ) =>
      find('GET /message-threads/')(
        {
          ordering: '-last_message,-id',
          limit,
          offset,
          pbx_id: pbxId,
          // Older and newer releases of the service read the group under different names.
          group_id: groupId,
          message_group_id: groupId,
          has_unread_messages: hasUnreadMessages,
          search,
          contact_id: contactId,
        },
        options,
      ),
    createThread: (thread: { groupId: number; externalPhoneNumber: string; name?: string }) =>
      send('POST /message-threads/')({
        group_id: thread.groupId,
        external_phone_number: thread.externalPhoneNumber,
        name: thread.name,
      }),
    updateThreadName: (id: Id, name: string) => send('PUT /message-threads/{id}/')(id, { name }),
    deleteThread: call('DELETE /message-threads/{id}/'),
    markMessageThreadAsRead: call('PUT /message-threads/{id}/mark-as-read/'),

    getMessages: (
      { threadId, offset = 0, limit = 50 }: { threadId: Id; offset?: number; limit?: number },
      options?: RequestOptions,
    ) => find('GET /messages/')({ thread_id: threadId, ordering: '-id', offset, limit }, options),
    postMessage: ({ threadId, body, file }: { threadId: Id; body?: string; file?: File }) => {
      const form = new FormData()
      form.append('thread_id', String(threadId))
      if (body) form.append('body', body)
      if (file) form.append('file', file)
      return send('POST /messages/')(form)
    },

    getSnippets: ({ pbxId, personal, offset }: { pbxId?: number; personal?: boolean; offset?: number }) =>
      find('GET /message-snippets/')({
        ordering: '-id',
        ...(personal ? { scope: 'user' } : { pbx_id: pbxId }),
        offset,
      }),
    searchSnippets: (search: string) =>
      find('GET /message-snippets/')({ ordering: '-id', limit: 500, search: search || undefined }),
    postSnippet: send('POST /message-snippets/'),
    updateSnippet: send('PUT /message-snippets/{id}/'),
    deleteSnippet: call('DELETE /message-snippets/{id}/'),
  }
}
