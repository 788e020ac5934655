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

/** The same inbox, as its administrators see it. */
export interface MessageGroup {
  id: number
  name: string
  phone_numbers: MessageGroupNumber[]
  created_at: string
  updated_at: string
}

export interface MessageGroupNumber {
  id: number
  number: string
  number_for_display: string
  name: string | null
  /** The one that its texts come from, unless somebody chooses another. */
  is_primary_sms: boolean
  /** Under which its texts are registered; the service may not tell it. */
  campaign_id?: string | null
}

/** A line whose user reads and answers the texts of a group. */
export interface MessageGroupMember {
  id: number
  extension_id: number
  extension_name: string
  extension_number: string
  created_at?: string | null
}

export interface MessageGroupChange {
  name: string
  /** Without one the group keeps its own. */
  primary_phone_number_id: number | undefined
  secondary_phone_number_ids: number[]
}

/** What one of the groups and somebody outside write to each other. */
export interface MessageThread {
  id: number
  message_group_id: number
  external_phone_number: string
  /** The number, or nothing, until somebody names it. */
  name: string | null
  /** For this user. */
  unread_message_count: number
  /** None in a thread that was begun and never written in. */
  latest_message: Message | null
  created_at: string
  updated_at: string
}

/** A thread as its creation answers it. */
interface CreatedThread {
  id: number
  group_id: number
  external_phone_number: string
  name: string
  created_at: string
  updated_at: string
}

export interface MessageFile {
  name: string
  /** Unknown for some files of outside senders. */
  mime_type: string | null
  /** Signed for a while, and anew with each answer. */
  url: string
}

export interface Message {
  /** Later messages have higher ones. */
  id: number
  /** Pictures may come without words. */
  body: string | null
  files?: MessageFile[] | null
  direction: 'inbound' | 'outbound'
  /** The colleague who wrote it. */
  sender_user_id?: number | null
  created_at: string
}

/** A text that people use again and again. */
export interface Snippet {
  id: number
  /** Begins with "#". */
  name: string
  body: string
  /** `user` for one that only its owner has. */
  scope: string
  /** That of a snippet which everybody there has. */
  pbx?: { id: number } | null
}

/** As a change answers it: its PBX by the id alone. */
export interface SavedSnippet extends Omit<Snippet, 'pbx'> {
  pbx_id: number | null
}

export interface SnippetChange {
  name: string
  body: string
  pbx_id: number | null
  message_group_id: null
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
  /** All those of a PBX, whoever belongs to them. */
  'GET /app/v1/message-groups/': {
    query: ListQuery & { pbx_id?: number | undefined }
    answer: Page<MessageGroup>
  }
  'POST /app/v1/message-groups/': {
    body: { pbx_id: number; name: string; primary_phone_number_id: number }
    answer: MessageGroup
  }
  'GET /app/v1/message-groups/{id}/': { answer: MessageGroup }
  'PATCH /app/v1/message-groups/{id}/': { body: MessageGroupChange; answer: MessageGroup }
  'DELETE /app/v1/message-groups/{id}/': unknown
  'GET /app/v1/message-group-members/': {
    query: { group_id: number; limit: number }
    answer: MessageGroupMember[] | Page<MessageGroupMember>
  }
  'POST /app/v1/message-group-members/': {
    body: { group_id: number; extension_id: number }
    answer: MessageGroupMember
  }
  'DELETE /app/v1/message-group-members/{id}/': unknown
  'PUT /message-groups/{id}/mark-as-read/': unknown
  'GET /message-threads/': {
    query: ThreadQuery | { message_group_id: number; external_phone_number: string }
    answer: Page<MessageThread>
  }
  'POST /message-threads/': {
    body: { group_id: number; external_phone_number: string; name: string | undefined }
    /** The one that the group already has with this number, if there is one. */
    answer: CreatedThread
  }
  'GET /message-threads/{id}/': { answer: MessageThread }
  'PUT /message-threads/{id}/': { body: { name: string } }
  'DELETE /message-threads/{id}/': unknown
  'PUT /message-threads/{id}/mark-as-read/': unknown
  'GET /messages/': { query: ListQuery & { thread_id: Id }; answer: Page<Message> }
  'POST /messages/': { body: FormData; answer: Message }
  'GET /message-snippets/': { query: SnippetQuery; answer: Page<Snippet> }
  'POST /message-snippets/': { body: SnippetChange; answer: SavedSnippet }
  'PUT /message-snippets/{id}/': { body: SnippetChange; answer: SavedSnippet }
  'DELETE /message-snippets/{id}/': unknown
}

/** A group without numbers may lack the list. */
function completeGroup<Group extends MessageGroup | UserMessageGroup>(group: Group): Group {
  return { ...group, phone_numbers: group.phone_numbers ?? [] }
}

export function createMessaging(transport: ApiTransport) {
  const { call, list, send } = createOperations<MessagingRoutes>(transport)
  return {
    getMessageGroups: (pbxId?: number, options?: RequestOptions) =>
      list('GET /message-groups/', {
        complete: group => ({
          ...completeGroup(group),
          unread_indicator_count: group.unread_indicator_count ?? 0,
        }),
      })({ pbx_id: pbxId }, options),
    getMessageGroupsV1: (pbxId?: number, query: ListQuery = {}, options?: RequestOptions) =>
      list('GET /app/v1/message-groups/', { complete: completeGroup })({ pbx_id: pbxId, ...query }, options),
    getMessageGroup: call('GET /app/v1/message-groups/{id}/', { complete: completeGroup }),
    createMessageGroup: send('POST /app/v1/message-groups/'),
    updateMessageGroup: send('PATCH /app/v1/message-groups/{id}/'),
    deleteMessageGroup: call('DELETE /app/v1/message-groups/{id}/'),
    getMessageGroupMembers: list('GET /app/v1/message-group-members/'),
    addMessageGroupMember: send('POST /app/v1/message-group-members/'),
    removeMessageGroupMember: call('DELETE /app/v1/message-group-members/{id}/'),
    markMessageGroupAsRead: call('PUT /message-groups/{id}/mark-as-read/'),

    getThreads: (groupId: number, externalPhoneNumber: string) =>
      list('GET /message-threads/')({
        message_group_id: groupId,
        external_phone_number: externalPhoneNumber,
      }),
    getMessageThread: call('GET /message-threads/{id}/'),
    getMessageThreads: (
      { limit = 25, offset = 0, pbxId, groupId, hasUnreadMessages, search, contactId }: ThreadSearch,
      options?: RequestOptions,
    ) =>
      list('GET /message-threads/')(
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
    ) => list('GET /messages/')({ thread_id: threadId, ordering: '-id', offset, limit }, options),
    postMessage: ({ threadId, body, file }: { threadId: Id; body?: string; file?: File }) => {
      const form = new FormData()
      form.append('thread_id', String(threadId))
      if (body) form.append('body', body)
      if (file) form.append('file', file)
      return send('POST /messages/')(form)
    },

    /** Those of a PBX; without one, those that only this user has. */
    getSnippets: ({ pbxId, offset }: { pbxId: number | null; offset: number }, options?: RequestOptions) =>
      list('GET /message-snippets/')(
        { ordering: '-id', ...(pbxId === null ? { scope: 'user' } : { pbx_id: pbxId }), offset },
        options,
      ),
    searchSnippets: (search: string, options?: RequestOptions) =>
      list('GET /message-snippets/')({ ordering: '-id', limit: 500, search: search || undefined }, options),
    postSnippet: send('POST /message-snippets/'),
    updateSnippet: send('PUT /message-snippets/{id}/'),
    deleteSnippet: call('DELETE /message-snippets/{id}/'),
  }
}
