// What the PBX tells over the realtime connection about the calls of its extensions.
import type { Extension } from '@/core/service/extensions'
import type { LineExtensionEventPayload } from '@/core/service/realtime-frames'

export interface DeskPhoneFrame {
  eventType: 'LINE_EXTENSION_RINGING' | 'LINE_EXTENSION_ANSWERED' | 'LINE_EXTENSION_HANGUP'
  payload?: LineExtensionEventPayload
}

/** Where the frames come from. Whoever follows gets a function that ends it. */
export interface DeskPhoneFrames {
  subscribe: (onFrame: (frame: DeskPhoneFrame) => void) => () => void
  /** Calls back at once and on every change. */
  followConnection: (onChange: (isConnected: boolean) => void) => () => void
  /** How long the frames have come over the same connection: another one repeats what was missed. */
  getConnectionAgeMs: () => number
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
