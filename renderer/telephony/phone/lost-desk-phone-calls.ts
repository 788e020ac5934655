// Removes desk phone calls from the list whose end was never reported. After an outage, this requests their status
// from the service. All others are removed when they are too old.
import { getDefaultStore } from 'jotai'
import { FeatureFlag, getFeatureFlagState } from '@/core/analytics/feature-flags'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { getLegacyApiClient } from '@/core/session/service-client'
import { createUserLogger } from '@/core/session/use-logger'
import { CallStatus } from '@/core/settings/call-status'
import type { PhoneCall } from '../../../bridge/calls'
import { getCall, getCalls, removeCall } from '../calls/call-list'
import {
  deskPhoneEventStreamStateAtom,
  isOrphanedDeskphoneCall,
  WATCHDOG_INTERVAL_MS,
} from '../calls/lost-calls'

type Outcome = 'removed' | 'kept' | 'deferred'

const CHECK_TIMEOUT_MS = 10_000
/** The service knows a new call only after a short delay. */
const UNKNOWN_CALL_GRACE_MS = 60_000
const IS_UUID = /^[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}$/i

const store = getDefaultStore()
const logger = createUserLogger('Webphone')

/** Removes desk phone calls whose end event was missed, until the returned function is called. */
export function watchLostDeskPhoneCalls(): () => void {
  let check = new AbortController()
  let { isDisconnected } = store.get(deskPhoneEventStreamStateAtom)
  const unsubscribe = store.sub(deskPhoneEventStreamStateAtom, () => {
    const wasDisconnected = isDisconnected
    isDisconnected = store.get(deskPhoneEventStreamStateAtom).isDisconnected
    if (isDisconnected === wasDisconnected) return
    check.abort()
    check = new AbortController()
    if (!isDisconnected) void checkCalls(check)
  })
  removeOrphans()
  const timer = setInterval(removeOrphans, WATCHDOG_INTERVAL_MS)
  return () => {
    unsubscribe()
    check.abort()
    clearInterval(timer)
  }
}

function removeOrphans(): void {
  if (!isCleanupOn()) return
  const now = Date.now()
  const gap = store.get(deskPhoneEventStreamStateAtom)
  for (const call of getCalls().values()) {
    if (!isOrphanedDeskphoneCall(call, now, gap)) continue
    const { callUuid, status, number, callSource } = call
    const startedAt = call.startTime?.getTime() ?? now
    const fields = {
      layer: status === CallStatus.CONNECTED ? 'watchdog_connected_timeout' : 'watchdog_ringing_timeout',
      hadDisconnect: (gap.lastDisconnectAt ?? 0) > startedAt,
      ageSeconds: Math.floor((now - startedAt) / 1000),
    }
    logger.warn('Orphaned deskphone call removed', { callUuid, status, number, callSource, ...fields })
    track({ callStatus: status, ...fields })
    removeCall(callUuid)
  }
}

async function checkCalls(check: AbortController): Promise<void> {
  if (!isCleanupOn()) return
  const { signal } = check
  const timeout = new AbortController()
  const abortRequests = () => timeout.abort()
  signal.addEventListener('abort', abortRequests)
  const timer = setTimeout(abortRequests, CHECK_TIMEOUT_MS)
  const calls = [...getCalls().values()].filter(isActiveDeskPhoneCall)
  const outcomes = await Promise.all(calls.map(call => checkCall(call, signal, timeout.signal)))
  clearTimeout(timer)
  if (signal.aborted) return
  const count = (expected: Outcome) => outcomes.filter(outcome => outcome === expected).length
  const [keptCount, deferredCount] = [count('kept'), count('deferred')]
  if (keptCount + deferredCount > 0) {
    track({ layer: 'reconnect_sweep_api_kept', keptCount, deferredCount })
  }
}

/**
 * Removes the call if the service reports its end. If the status is uncertain, `removeOrphans` decides by the age of
 * the call.
 */
async function checkCall(call: PhoneCall, check: AbortSignal, timeoutSignal: AbortSignal): Promise<Outcome> {
  const { callUuid, status, number, startTime } = call
  if (!IS_UUID.test(callUuid)) {
    logger.debug('Deskphone callUuid is not leg-UUID shaped, deferring to watchdog', { callUuid, status })
    return 'deferred'
  }
  const response = await getLegacyApiClient().getCallByLegUuid(callUuid, timeoutSignal)
  // Another outage has started, or the hangup event has arrived.
  if (check.aborted || !getCall(callUuid)) return 'removed'
  const reportedStatus = response.ok ? response.data?.status : undefined
  const age = startTime ? Date.now() - startTime.getTime() : 0
  const isUnknown = response.status === 404 && status === CallStatus.CONNECTED && age > UNKNOWN_CALL_GRACE_MS
  // After an outage, the service reports null for a call that continues.
  if (isUnknown || (typeof reportedStatus === 'string' && reportedStatus !== 'in-progress')) {
    const apiStatus = reportedStatus ?? `HTTP ${response.status}`
    logger.warn('API confirmed deskphone call ended after reconnect', {
      callUuid,
      status,
      apiStatus,
      number,
    })
    track({ layer: 'reconnect_sweep_api_confirmed', callStatus: status, apiStatus })
    removeCall(callUuid)
    return 'removed'
  }
  if (!response.ok) {
    logDeferral(call, response.status)
    return 'deferred'
  }
  logger.info('API confirmed deskphone call still active', { callUuid, status, number })
  store.set(deskPhoneEventStreamStateAtom, gap => ({
    ...gap,
    confirmedCalls: new Set(gap.confirmedCalls).add(callUuid),
  }))
  return 'kept'
}

/** `httpStatus` is 0 without a response. */
function logDeferral({ callUuid, status }: PhoneCall, httpStatus: number): void {
  if (httpStatus === 0) logger.debug('API verification failed, deferring to watchdog', { callUuid })
  else if (httpStatus === 404 && status !== CallStatus.CONNECTED) {
    logger.debug('Ringing deskphone leg not found (maybe not ingested), deferring', { callUuid })
  } else logger.debug('API error on sweep, deferring to watchdog', { callUuid, httpStatus })
}

function isActiveDeskPhoneCall({ callSource, status }: PhoneCall): boolean {
  const { INITIAL, RINGING, CONNECTED } = CallStatus
  return callSource === 'deskphone' && (status === INITIAL || status === RINGING || status === CONNECTED)
}

function isCleanupOn(): boolean {
  return getFeatureFlagState(FeatureFlag.OrphanedCallCleanup).isEnabled
}

function track(fields: Record<string, unknown>): void {
  telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.OrphanedCallCleanup, {
    callSource: 'deskphone',
    ...fields,
  })
}
