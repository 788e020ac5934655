import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { toDialableNumber } from '@/core/formats/phone-numbers'
import { useLastOutboundPhoneNumber } from '@/telephony/caller-id/use-last-outbound-phone-number'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { useTrackedParkingLots } from '@/telephony/phone/use-phone-endpoint'

type DialTarget = Parameters<typeof phoneActions.startCall>[0]

/** Calls somebody from the phone page, or fetches the call that waits in the parking lot of this number. */
export function useStartCall(): (target: DialTarget) => void {
  const parkingLots = useTrackedParkingLots()
  const [callerId] = useLastOutboundPhoneNumber()
  return target => {
    const number = typeof target === 'string' ? toDialableNumber(target) : undefined
    const isParkingLot = parkingLots.some(lot => lot.targetNumber === number)
    if (number && isParkingLot) void phoneActions.unparkCall(number)
    else void phoneActions.startCall(number ?? target, callerId?.number)
    telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.StartCallFromPage)
  }
}
