import type { EventType } from './event-bus'

interface MessagingEvents {
  MESSAGE_GROUP_CREATED: EventType<unknown>
  MESSAGE_GROUPS_MARKED_READ: EventType<{ messageGroupIds: number[] }>
  MESSAGE_THREAD_MARKED_READ: EventType<{ threadId: number }>
  MESSAGE_THREAD_CREATED: EventType<{ thread: unknown; message: unknown }>
  MESSAGE_THREAD_UPDATED: EventType<unknown>
  THREAD_MESSAGE_SENT: EventType<unknown>
}

/** What text messages cause on the page's bus. */
export const EmitterEventType: MessagingEvents = {
  MESSAGE_GROUP_CREATED: 'MESSAGE_GROUP_CREATED',
  MESSAGE_GROUPS_MARKED_READ: 'MESSAGE_GROUPS_MARKED_READ',
  MESSAGE_THREAD_MARKED_READ: 'MESSAGE_THREAD_MARKED_READ',
  MESSAGE_THREAD_CREATED: 'THREAD_CREATED',
  MESSAGE_THREAD_UPDATED: 'THREAD_UPDATED',
  THREAD_MESSAGE_SENT: 'THREAD_MESSAGE_SENT',
}
