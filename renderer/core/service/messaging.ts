import type { ApiTransport, RequestOptions } from '../http/transport'
import { uploadWithStallTimeout } from '../http/upload-with-stall-timeout'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders, type Id } from './route'

/** A shared inbox for texts with its own phone numbers, as its members see it. */
export interface UserMessageGroup {
  id: number
  name: string
  phone_numbers: { number: string; number_for_display: string; is_primary_sms: boolean }[]
  /** Number of threads that the signed-in user has not read. */
  unread_indicator_count: number
}

/** A shared inbox for texts, as administrators see it. */
export interface MessageGroup {
  id: number
  name: string
  phone_numbers: MessageGroupPhoneNumber[]
  created_at: string
  updated_at: string
}

export interface MessageGroupPhoneNumber {
  id: number
  number: string
  number_for_display: string
  name: string | null
  /** Whether texts of the group are sent from this number by default. */
  is_primary_sms: boolean
  /** The campaign that the texts of this number are registered under. The service may omit it. */
  campaign_id?: string | null
}

/** A line whose user can read and send the texts of a group. */
export interface MessageGroupMember {
  id: number
  extension_id: number
  extension_name: string
  extension_number: string
  created_at?: string | null
}

export interface MessageGroupChanges {
  name: string
  /** If undefined, the primary number stays unchanged. */
  primary_phone_number_id: number | undefined
  secondary_phone_number_ids: number[]
}

/** A conversation between a message group and an external phone number. */
export interface MessageThread {
  id: number
  message_group_id: number
  external_phone_number: string
  /** The phone number or null until a user names the thread. */
  name: string | null
  /** Number of messages that the signed-in user has not read. */
  unread_message_count: number
  /** Null if the thread has no messages yet. */
  latest_message: TextMessage | null
  created_at: string
  updated_at: string
}

/** The response to the creation of a thread. */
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
  /** Null for some files from external senders. */
  mime_type: string | null
  /** A signed URL that expires. Each response contains a new one. */
  url: string
}

export interface TextMessage {
  /** Later messages have higher ids. */
  id: number
  /** May be null if the message has files. */
  body: string | null
  files?: MessageFile[] | null
  direction: 'inbound' | 'outbound'
  /** The user who sent the message. */
  sender_user_id?: number | null
  created_at: string
}

/** A reusable text. */
export interface Snippet {
  id: number
  /** Begins with "#". */
  name: string
  body: string
  /** `user` for a personal snippet. */
  scope: string
  /** The PBX whose users share the snippet. */
  pbx?: { id: number } | null
}

/** A snippet as returned after a change, with the id of its PBX instead of an object. */
export interface SnippetChangeResponse extends Omit<Snippet, 'pbx'> {
  pbx_id: number | null
}

export interface SnippetRequestBody {
  name: string
  body: string
  pbx_id: number | null
  message_group_id: null
}

interface ThreadQuery extends ListQueryParams {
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

interface SnippetQuery extends ListQueryParams {
  pbx_id?: number | undefined
  scope?: 'user' | undefined
}

export interface MessagingRoutes {
  'GET /message-groups/': { query: { pbx_id?: number | undefined }; response: Page<UserMessageGroup> }
  /** Lists all groups of a PBX, including those that the user is not a member of. */
  'GET /app/v1/message-groups/': {
    query: ListQueryParams & { pbx_id?: number | undefined }
    response: Page<MessageGroup>
  }
  'POST /app/v1/message-groups/': {
    body: { pbx_id: number; name: string; primary_phone_number_id: number }
    response: MessageGroup
  }
  'GET /app/v1/message-groups/{id}/': { response: MessageGroup }
  'PATCH /app/v1/message-groups/{id}/': { body: MessageGroupChanges; response: MessageGroup }
  'DELETE /app/v1/message-groups/{id}/': unknown
  'GET /app/v1/message-group-members/': {
    query: { group_id: number; limit: number }
    response: MessageGroupMember[] | Page<MessageGroupMember>
  }
  'POST /app/v1/message-group-members/': {
    body: { group_id: number; extension_id: number }
    response: MessageGroupMember
  }
  'DELETE /app/v1/message-group-members/{id}/': unknown
  'PUT /message-groups/{id}/mark-as-read/': unknown
  'GET /message-threads/': {
    query: ThreadQuery | { message_group_id: number; external_phone_number: string }
    response: Page<MessageThread>
  }
  'POST /message-threads/': {
    body: { group_id: number; external_phone_number: string; name: string | undefined }
    /** If the group already has a thread with this number, the response contains that thread. */
    response: CreatedThread
  }
  'GET /message-threads/{id}/': { response: MessageThread }
  'PUT /message-threads/{id}/': { body: { name: string } }
  'DELETE /message-threads/{id}/': unknown
  'PUT /message-threads/{id}/mark-as-read/': unknown
  'GET /messages/': { query: ListQueryParams & { thread_id: Id }; response: Page<TextMessage> }
  'POST /messages/': { body: FormData; response: TextMessage }
  'GET /message-snippets/': { query: SnippetQuery; response: Page<Snippet> }
  'POST /message-snippets/': { body: SnippetRequestBody; response: SnippetChangeResponse }
  'PUT /message-snippets/{id}/': { body: SnippetRequestBody; response: SnippetChangeResponse }
  'DELETE /message-snippets/{id}/': unknown
}

/** Adds the list of phone numbers, which may be missing if a group has none. */
function completeGroup<Group extends MessageGroup | UserMessageGroup>(group: Group): Group {
  return { ...group, phone_numbers: group.phone_numbers ?? [] }
}

export function createMessagingApi(transport: ApiTransport) {
  const { call, list, remove, save, send } = createRequestBuilders<MessagingRoutes>(transport)
  return {
    getMessageGroups: (pbxId?: number, options?: RequestOptions) =>
      list('GET /message-groups/', {
        complete: group => ({
          ...completeGroup(group),
          unread_indicator_count: group.unread_indicator_count ?? 0,
        }),
      })({ pbx_id: pbxId }, options),
    getMessageGroupsV1: (pbxId?: number, query: ListQueryParams = {}, options?: RequestOptions) =>
      list('GET /app/v1/message-groups/', { complete: completeGroup })({ pbx_id: pbxId, ...query }, options),
    getMessageGroup: call('GET /app/v1/message-groups/{id}/', { complete: completeGroup }),
    createMessageGroup: send('POST /app/v1/message-groups/'),
    updateMessageGroup: save('PATCH /app/v1/message-groups/{id}/'),
    deleteMessageGroup: remove('DELETE /app/v1/message-groups/{id}/'),
    getMessageGroupMembers: list('GET /app/v1/message-group-members/'),
    addMessageGroupMember: send('POST /app/v1/message-group-members/'),
    removeMessageGroupMember: remove('DELETE /app/v1/message-group-members/{id}/'),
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
    updateThreadName: (id: Id, name: string) => save('PUT /message-threads/{id}/')(id, { name }),
    deleteThread: remove('DELETE /message-threads/{id}/'),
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
      // The usual time limit is too short: users would repeat a text that the service is still sending.
      return uploadWithStallTimeout(undefined, options => send('POST /messages/')(form, options))
    },

    /** Lists the snippets of a PBX, or the user's personal ones if `pbxId` is null. */
    getSnippets: ({ pbxId, offset }: { pbxId: number | null; offset: number }, options?: RequestOptions) =>
      list('GET /message-snippets/')(
        { ordering: '-id', ...(pbxId === null ? { scope: 'user' } : { pbx_id: pbxId }), offset },
        options,
      ),
    searchSnippets: (search: string, options?: RequestOptions) =>
      list('GET /message-snippets/')({ ordering: '-id', limit: 500, search: search || undefined }, options),
    postSnippet: send('POST /message-snippets/'),
    updateSnippet: send('PUT /message-snippets/{id}/'),
    deleteSnippet: remove('DELETE /message-snippets/{id}/'),
  }
}
