/** A thread with a new text that the popup shows, as it was when the text arrived. */
export interface QueuedText {
  /** The id of the latest message, or of the thread if it has none. */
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
  /** Whether this is an invented text that previews the popup. */
  isExample?: boolean
}
