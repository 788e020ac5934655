import { useEffect } from 'react'
import { publishCallEvents } from '../calls/call-moments'
import { followDeskPhones } from './desk-phone-calls'
import type { DeskPhoneFrames } from './desk-phone-frames'
import { watchDeskPhoneCalls } from './lost-desk-phone-calls'
import { shareCallState } from './window-state'

/**
 * Lists the calls of the user's desk phones, and shares all calls with the other windows. The signed-in root mounts it
 * once, even if the softphone is off. `frames` must stay the same object.
 */
export function useDeskPhones(frames: DeskPhoneFrames): void {
  useEffect(() => followDeskPhones(frames), [frames])
  useEffect(watchDeskPhoneCalls, [])
  useEffect(shareCallState, [])
  useEffect(publishCallEvents, [])
}
