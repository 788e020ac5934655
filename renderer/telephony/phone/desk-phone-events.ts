// Events of the realtime connection about the calls of extensions.
import type { Extension } from '@/core/service/extensions'
import type { LineExtensionEventPayload } from '@/core/service/realtime-frames'

export interface DeskPhoneEvent {
  eventType: 'LINE_EXTENSION_RINGING' | 'LINE_EXTENSION_ANSWERED' | 'LINE_EXTENSION_HANGUP'
  /** ISO 8601 */
  eventTimestamp?: string
  payload?: LineExtensionEventPayload
}

/** Delivers the events. `subscribe` and `watchRealtimeConnection` return the function that removes the listener. */
export interface DeskPhoneEventStream {
  subscribe: (onFrame: (frame: DeskPhoneEvent) => void) => () => void
  /** Reports whether the realtime connection is open, immediately and after each change. */
  watchRealtimeConnection: (onChange: (isConnected: boolean) => void) => () => void
  /** The age of the connection. A new connection first repeats the events that were missed. */
  getConnectionAgeMs: () => number
}

/** Returns whether the event concerns one of these extensions, directly or as a queue call. */
export function isEventForExtensions(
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
