// Determines which calls the main window shows and announces.
import { useCallback } from 'react'
import { useCallPopEnabled } from '@/core/settings/call-popup'
import { useIsDoNotDisturbOn } from '@/core/settings/do-not-disturb'
import { isSoftphoneCall, isUnansweredInbound } from '@/telephony/calls/call-rules'
import type { PhoneCall } from '../../bridge/calls'

/**
 * Returns a function that checks whether the main window shows a call. It keeps its identity while its results stay
 * the same.
 */
export function useMainWindowCallPredicate(): (call: PhoneCall) => boolean {
  const isDoNotDisturb = useIsDoNotDisturbOn()
  const hasPopup = useCallPopEnabled()
  return useCallback(
    call => !(isDoNotDisturb && isUnansweredInbound(call)) && (isSoftphoneCall(call) || hasPopup),
    [isDoNotDisturb, hasPopup],
  )
}
