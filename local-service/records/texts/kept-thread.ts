import type { Message, MessageFile } from '@/core/service/messaging'
import type { Person } from '../../seed'

/** Its address is signed anew for each answer. */
interface KeptFile extends Omit<MessageFile, 'url'> {
  /** The name under which the storage has it. */
  key: string
}

export interface KeptMessage extends Omit<Message, 'files'> {
  files: KeptFile[]
}

export interface KeptThread {
  id: number
  pbx_id: number
  message_group_id: number
  external_phone_number: string
  name: string
  created_at: string
  updated_at: string
  /** The oldest first. */
  messages: KeptMessage[]
  /** The last message that was read, by the id of the person. */
  readUpTo: Map<number, number>
  /** The same for everybody who has not opened it since the start. */
  readAtStart: number
}

export function countUnread({ messages, readUpTo, readAtStart }: KeptThread, { id }: Person): number {
  const last = readUpTo.get(id) ?? readAtStart
  let count = 0
  for (let index = messages.length - 1; (messages[index]?.id ?? 0) > last; index--) {
    if (messages[index]?.direction === 'inbound') count++
  }
  return count
}

export function markRead({ messages, readUpTo }: KeptThread, { id }: Person): void {
  readUpTo.set(id, messages.at(-1)?.id ?? 0)
}
