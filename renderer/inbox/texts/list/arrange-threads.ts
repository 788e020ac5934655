import type { MessageThread } from '@/core/service/messaging'
import type { ThreadFilter } from '../thread-queries'

/**
 * Those that belong in the list, by their last change: what is loaded follows each new text, and may hold threads
 * that have been read since, or that nobody has written in.
 */
export function arrangeThreads(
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
