/** A message thread as it was when its latest text came in, which waits in the popup. */
export interface QueuedText {
  /** The latest message's id, or the thread's own when it has no message. */
  _id: string
  type: 'message'
  id: number
  message_group_id: number
  name: string | null
  external_phone_number: string
  unread_message_count: number
  latest_message: { id: number; body: string | null; direction: string; created_at: string } | null
  created_at: string
  updated_at: string
  /** An invented text that previews the popup. */
  isExample?: boolean
}
