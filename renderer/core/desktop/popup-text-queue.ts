// The queue of texts in the popup, oldest first.
import { NotificationKind } from '@/core/settings/notification-kind'
import type { QueuedText } from '../../../bridge/queued-text'

/** A message thread, as the popup shows it. */
export type PopupMessageThread = Omit<QueuedText, '_id' | 'type'>

/** Adds threads to the queue. An entry with the same latest message is updated in place. */
export function mergeIntoTextQueue(queue: QueuedText[], threads: PopupMessageThread[]): QueuedText[] {
  const texts = new Map(queue.map(text => [text._id, text]))
  for (const thread of threads) {
    const _id = String(thread.latest_message?.id ?? thread.id)
    texts.set(_id, { ...thread, _id, type: NotificationKind.MESSAGE })
  }
  return [...texts.values()]
}

export function removeQueuedText(queue: QueuedText[], id: string): QueuedText[] {
  return queue.filter(({ _id }) => _id !== id)
}

export function removeQueuedTextsFrom(queue: QueuedText[], phoneNumber: string): QueuedText[] {
  return queue.filter(text => text.external_phone_number !== phoneNumber)
}
