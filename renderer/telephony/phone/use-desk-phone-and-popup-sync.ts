import { useEffect } from 'react'
import { watchCallsAndEmitStartEvents } from '@/telephony/calls/call-events'
import { syncDeskPhoneCallsFromEvents } from './desk-phone-calls'
import type { DeskPhoneEventStream } from './desk-phone-events'
import { watchLostDeskPhoneCalls } from './lost-desk-phone-calls'
import { startSharingCallState } from './window-state'

/**
 * Lists the calls of the user's desk phones, and shares all calls with the other windows. The signed-in root mounts it
 * once, even if the softphone is off. `eventStream` must stay the same object.
 */
export function useDeskPhoneAndPopupSync(eventStream: DeskPhoneEventStream): void {
  useEffect(() => syncDeskPhoneCallsFromEvents(eventStream), [eventStream])
  useEffect(watchLostDeskPhoneCalls, [])
  useEffect(startSharingCallState, [])
  useEffect(watchCallsAndEmitStartEvents, [])
}
