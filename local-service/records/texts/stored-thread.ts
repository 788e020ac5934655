import type { MessageFile, TextMessage } from '@/core/service/messaging'
import type { SeedUser } from '../../seed'

/** A file as it is stored. Its address is signed for each response. */
interface StoredFile extends Omit<MessageFile, 'url'> {
  /** The name of the file in the storage. */
  key: string
}

export interface StoredMessage extends Omit<TextMessage, 'files'> {
  files: StoredFile[]
}

export interface StoredThread {
  id: number
  pbx_id: number
  message_group_id: number
  external_phone_number: string
  name: string
  created_at: string
  updated_at: string
  /** All messages, the oldest first. */
  messages: StoredMessage[]
  /** The id of the last message that each user has read, by the id of the user. */
  readUpTo: Map<number, number>
  /** The id of the last read message for users who haven't opened the thread yet. */
  readAtStart: number
}

export function countUnread({ messages, readUpTo, readAtStart }: StoredThread, { id }: SeedUser): number {
  const last = readUpTo.get(id) ?? readAtStart
  let count = 0
  for (let index = messages.length - 1; (messages[index]?.id ?? 0) > last; index--) {
    if (messages[index]?.direction === 'inbound') count++
  }
  return count
}

export function markRead({ messages, readUpTo }: StoredThread, { id }: SeedUser): void {
  readUpTo.set(id, messages.at(-1)?.id ?? 0)
}
