import type { MessageThread } from '@/core/service/messaging'
import type { ThreadFilter } from '../thread-queries'

/**
 * Returns the threads that belong in the list, the latest change first. The cached list is updated with each new text,
 * so it may contain threads that have been read since, or that have no message.
 */
export function filterAndSortThreads(
  threads: readonly MessageThread[],
  { groupId, isUnreadOnly }: ThreadFilter,
): MessageThread[] {
  return threads
    .filter(
      ({ latest_message, message_group_id, unread_message_count }) =>
        latest_message &&
        (groupId === 0 || message_group_id === groupId) &&
        (!isUnreadOnly || unread_message_count > 0),
    )
    .map(thread => ({ thread, changedAt: Date.parse(thread.updated_at) }))
    .sort((one, other) => other.changedAt - one.changedAt || other.thread.id - one.thread.id)
    .map(({ thread }) => thread)
}
