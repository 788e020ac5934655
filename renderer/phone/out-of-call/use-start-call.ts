import { useCallback } from 'react'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { useLastOutboundPhoneNumber } from '@/telephony/caller-id/use-last-outbound-phone-number'
import { phoneActions } from '@/telephony/phone/phone-actions'

export type StartCallFunction = (target: Parameters<typeof phoneActions.startCall>[0]) => void

/** Returns a function that calls a number or contact with the selected caller ID. */
export function useStartCall(): StartCallFunction {
  const [callerId] = useLastOutboundPhoneNumber()
  const callerNumber = callerId?.number
  return useCallback(
    target => {
      void phoneActions.startCall(target, callerNumber)
      telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.StartCallFromPage)
    },
    [callerNumber],
  )
}
