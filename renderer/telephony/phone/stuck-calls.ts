// Removes softphone calls that would ring forever, because the event that ends them was lost.
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { createUserLogger } from '@/core/session/use-logger'
import { getCalls, removeCall } from '../calls/call-list'
import { isSoftphoneCall } from '../calls/call-rules'
import { isStuckCall, WATCHDOG_INTERVAL_MS } from '../calls/lost-calls'
import { getSipClient } from '../sip/sip-state'

const logger = createUserLogger('Webphone')

/** Removes softphone calls that are stuck while ringing, until the returned function is called. */
export function startRemovingStuckCalls(): () => void {
  removeStuckCalls()
  const timer = setInterval(removeStuckCalls, WATCHDOG_INTERVAL_MS)
  return () => clearInterval(timer)
}

function removeStuckCalls(): void {
  const now = Date.now()
  const client = getSipClient()
  for (const call of getCalls().values()) {
    const { callUuid, status, startTime } = call
    if (!isSoftphoneCall(call) || !isStuckCall(call, now) || client?.getCall(callUuid)) continue
    const ageSeconds = startTime ? Math.floor((now - startTime.getTime()) / 1000) : 'unknown'
    logger.warn('Orphaned call detected and removed', { callUuid, status, ageSeconds })
    telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.OrphanedCallCleanup, {
      layer: 'watchdog',
      callSource: 'softphone',
      callStatus: status,
    })
    removeCall(callUuid)
  }
}
