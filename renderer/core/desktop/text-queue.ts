// The texts that wait in the call popup, in the order in which they came in.
import { NotificationKind } from '@/core/settings/notification-kind'
import type { QueuedText } from '../../../bridge/queued-text'

/** A message thread, as the popup shows it. */
export type QueuedThread = Omit<QueuedText, '_id' | 'type'>

/** One entry for each latest message: a thread that is known with that message is renewed in its place. */
export function mergeIntoTextQueue(queue: QueuedText[], threads: QueuedThread[]): QueuedText[] {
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
