// Which calls the main window shows and speaks of.
import { useCallback } from 'react'
import { useCallPopEnabled } from '@/core/settings/call-pop'
import { useDoNotDisturb } from '@/core/settings/do-not-disturb'
import { isSoftphoneCall, isUnansweredInbound } from '@/telephony/calls/call-rules'
import type { PhoneCall } from '../../bridge/calls'

/** Stays the same until the answer may be another. */
export function useIsCallShown(): (call: PhoneCall) => boolean {
  const isUndisturbed = useDoNotDisturb()
  const hasPopup = useCallPopEnabled()
  return useCallback(
    call => !(isUndisturbed && isUnansweredInbound(call)) && (isSoftphoneCall(call) || hasPopup),
    [isUndisturbed, hasPopup],
  )
}
