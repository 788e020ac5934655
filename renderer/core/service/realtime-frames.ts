// The JSON messages of the realtime connection, in both directions.
import type { CallContact } from '../../../bridge/calls'

export const RealtimeEventType = {
  MessageReceived: 'MessageReceived',
  ThreadCreated: 'ThreadCreated',
  ThreadUpdated: 'ThreadUpdated',
  GroupUpdated: 'GroupUpdated',
  /** Sent by the service to check the connection. The page responds with `PONG`. */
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
  /** Increases with each event of a PBX. A page that reconnects sends the id of the last event that it received. */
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

/** An event of a call at an extension. */
export interface LineExtensionEventPayload {
  /** The softphone uses the same uuid for the call. */
  call_uuid?: string
  /** The ringing extension. Empty if a queue offers the call. */
  extension_number?: string | number
  extension_name?: string
  vantri_direction?: 'inbound' | 'outbound'
  cc_queue?: string
  /** The agent that the queue offers the call to, as `<uuid of the extension>@<domain>`. */
  cc_agent?: string
  caller_id_name?: string
  _vantri_phoneNumber?: string
  /** The phone number of the PBX that the caller dialed. */
  vantri_destination?: string
  _vantri_contacts?: CallContact[]
}
