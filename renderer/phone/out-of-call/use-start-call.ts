import { useCallback } from 'react'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { toDialableNumber } from '@/core/formats/phone-numbers'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import { getTrackedLinesAndLots } from '@/core/settings/tracked-lines-and-lots'
import { useLastOutboundPhoneNumber } from '@/telephony/caller-id/use-last-outbound-phone-number'
import { phoneActions } from '@/telephony/phone/phone-actions'

export type StartCallFunction = (target: Parameters<typeof phoneActions.startCall>[0]) => void

/** Returns a function that calls a number or contact. For the number of a parking lot, it retrieves the parked call. */
export function useStartCall(): StartCallFunction {
  const [callerId] = useLastOutboundPhoneNumber()
  const callerNumber = callerId?.number
  return useCallback(
    target => {
      const number = typeof target === 'string' ? toDialableNumber(target) : undefined
      const { parkingLots } = getTrackedLinesAndLots(getCurrentPbxId())
      const isParkingLot = parkingLots.some(lot => lot.targetNumber === number)
      if (number && isParkingLot) void phoneActions.unparkCall(number)
      else void phoneActions.startCall(number ?? target, callerNumber)
      telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.StartCallFromPage)
    },
    [callerNumber],
  )
}
