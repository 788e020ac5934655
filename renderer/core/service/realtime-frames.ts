// What goes over the realtime connection: JSON texts in both directions.
import type { CallContact } from '../../../bridge/calls'

export const RealtimeEventType = {
  MessageReceived: 'MessageReceived',
  ThreadCreated: 'ThreadCreated',
  ThreadUpdated: 'ThreadUpdated',
  GroupUpdated: 'GroupUpdated',
  /** The service lives, and wants to know whether the page does. */
  Ping: 'PING',
  CallRinging: 'LINE_EXTENSION_RINGING',
  CallAnswered: 'LINE_EXTENSION_ANSWERED',
  CallHangup: 'LINE_EXTENSION_HANGUP',
} as const
export type RealtimeEventType = (typeof RealtimeEventType)[keyof typeof RealtimeEventType]

export const RealtimeCommandType = {
  ExtensionJoined: 'ExtensionJoined',
  ExtensionLeft: 'ExtensionLeft',
  Pong: 'PONG',
} as const
export type RealtimeCommandType = (typeof RealtimeCommandType)[keyof typeof RealtimeCommandType]

export interface RealtimePayloads {
  MessageReceived: { threadId: number; text: string; group: { id: number } }
  ThreadCreated: { id: number }
  ThreadUpdated: { id: number }
  GroupUpdated: { id: number }
  PING: undefined
  LINE_EXTENSION_RINGING: LineExtensionEventPayload
  LINE_EXTENSION_ANSWERED: LineExtensionEventPayload
  LINE_EXTENSION_HANGUP: LineExtensionEventPayload
}

export interface RealtimeMessage<Type extends RealtimeEventType = RealtimeEventType> {
  eventType: Type
  /** Rises with every event of a PBX; a page that comes back names the last one that it has seen. */
  eventId?: number
  /** ISO 8601 */
  eventTimestamp?: string
  payload?: RealtimePayloads[Type]
}

export interface RealtimeCommand {
  eventType: RealtimeCommandType
  eventTimestamp?: string
  payload?: object
}

/** What the PBX tells of a call at one of its extensions. */
export interface LineExtensionEventPayload {
  /** The softphone knows the call under the same uuid. */
  call_uuid?: string
  /** The extension that rings; empty when a queue offers the call. */
  extension_number?: string | number
  extension_name?: string
  vantri_direction?: 'inbound' | 'outbound'
  cc_queue?: string
  /** The agent to whom the queue offers the call: `<uuid of the extension>@<domain>`. */
  cc_agent?: string
  caller_id_name?: string
  _vantri_phoneNumber?: string
  /** The number of the office that was dialled. */
  vantri_destination?: string
  _vantri_contacts?: CallContact[]
}
