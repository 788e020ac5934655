// What the PBX tells over the realtime connection about the calls of its extensions.
import type { Extension } from '@/core/service/extensions'
import type { CallContact } from '../../../shell/bridge/contract'

export interface DeskPhoneFrame {
  eventType: 'LINE_EXTENSION_RINGING' | 'LINE_EXTENSION_ANSWERED' | 'LINE_EXTENSION_HANGUP'
  payload?: LineExtensionEventPayload
}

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

/** Where the frames come from. Whoever follows gets a function that ends it. */
export interface DeskPhoneFrames {
  subscribe: (onFrame: (frame: DeskPhoneFrame) => void) => () => void
  /** Calls back at once and on every change. */
  followConnection: (onChange: (isConnected: boolean) => void) => () => void
}

/** Whether a call at one of these extensions is the user's own affair. */
export function isFrameForUser(
  payload: LineExtensionEventPayload,
  extensions: readonly Extension[],
): boolean {
  const number = String(payload.extension_number ?? '')
  const agentUuid = payload.cc_agent?.split('@')[0]
  const isQueueOffer = Boolean(payload.cc_queue) && number === '' && Boolean(agentUuid)
  return extensions.some(
    extension => String(extension.number) === number || (isQueueOffer && extension.uuid === agentUuid),
  )
}
