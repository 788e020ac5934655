import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { setFeatureFlagSource } from '@/core/analytics/feature-flags'
import { telemetry } from '@/core/analytics/tracker'
import { getLegacyApiClient } from '@/core/session/service-client'
import type { PhoneCall } from '../../../bridge/calls'
import { getCalls, removeCall, upsertCall } from '../calls/call-list'
import { deskPhoneEventStreamStateAtom } from '../calls/lost-calls'
import { watchLostDeskPhoneCalls } from './lost-desk-phone-calls'

const MINUTE_MS = 60_000
const ACTIVE = '10000000-0000-4000-8000-000000000000'
const WITHOUT_STATUS = '50000000-0000-4000-8000-000000000000'
const ENDED = '20000000-0000-4000-8000-000000000000'
const UNKNOWN = '30000000-0000-4000-8000-000000000000'
const NOT_YET_KNOWN = '40000000-0000-4000-8000-000000000000'

const store = getDefaultStore()

let stop: () => void

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(telemetry, 'track')
  setFeatureFlagSource({
    onFeatureFlags: callback => {
      callback([], {})
      return () => {}
    },
    getFeatureFlagResult: () => ({ enabled: true }),
    reloadFeatureFlags: () => {},
  })
  stop = watchLostDeskPhoneCalls()
})
afterEach(() => {
  stop()
  setFeatureFlagSource(undefined)
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
  store.set(deskPhoneEventStreamStateAtom, {
    isDisconnected: false,
    lastDisconnectAt: undefined,
    confirmedCalls: new Set<string>(),
  })
  vi.restoreAllMocks()
  vi.useRealTimers()
})

function list(
  callUuid: string,
  status: PhoneCall['status'],
  callSource: PhoneCall['callSource'] = 'deskphone',
) {
  const rest = { isOnHold: false, isMuted: false, direction: 'inbound' } as const
  upsertCall({ callUuid, status, number: '1', name: null, startTime: new Date(), callSource, ...rest })
}
const listed = () => [...getCalls().keys()]
const setDisconnected = (isDisconnected: boolean) =>
  store.set(deskPhoneEventStreamStateAtom, gap => ({
    ...gap,
    isDisconnected,
    ...(isDisconnected && { lastDisconnectAt: Date.now() }),
  }))

it('removes only a desk phone call that never stops ringing', () => {
  list('lost', 'RINGING')
  list('own', 'RINGING', 'softphone')
  list('busy', 'CONNECTED')
  vi.advanceTimersByTime(2 * MINUTE_MS)
  expect(listed()).toEqual(['lost', 'own', 'busy'])
  vi.advanceTimersByTime(10_000)
  expect(listed()).toEqual(['own', 'busy'])
  expect(telemetry.track).toHaveBeenCalledExactlyOnceWith('wp', 'orphaned_call_cleanup', {
    layer: 'watchdog_ringing_timeout',
    callSource: 'deskphone',
    callStatus: 'RINGING',
    hadDisconnect: false,
    ageSeconds: 130,
  })
})

it('requests the status of listed calls after an outage', async () => {
  vi.spyOn(getLegacyApiClient(), 'getCallByLegUuid').mockImplementation(async uuid => {
    if (uuid === ACTIVE) return { ok: true, status: 200, data: { status: 'in-progress' } }
    if (uuid === WITHOUT_STATUS) return { ok: true, status: 200, data: { status: null } }
    if (uuid === ENDED) return { ok: true, status: 200, data: { status: 'completed' } }
    return { ok: false, status: 404, data: null, problem: 'CLIENT_ERROR' }
  })
  for (const callUuid of [ACTIVE, WITHOUT_STATUS, ENDED, UNKNOWN, 'no-uuid']) list(callUuid, 'CONNECTED')
  vi.advanceTimersByTime(2 * MINUTE_MS)
  list(NOT_YET_KNOWN, 'CONNECTED')
  setDisconnected(true)
  setDisconnected(false)
  await vi.advanceTimersByTimeAsync(1)
  expect(listed()).toEqual([ACTIVE, WITHOUT_STATUS, 'no-uuid', NOT_YET_KNOWN])
  expect(telemetry.track).toHaveBeenLastCalledWith(
    'wp',
    'orphaned_call_cleanup',
    expect.objectContaining({ layer: 'reconnect_sweep_api_kept', keptCount: 2, deferredCount: 2 }),
  )
  // The service can't confirm a call without a valid uuid, so that call is removed some minutes after the outage.
  await vi.advanceTimersByTimeAsync(6 * MINUTE_MS)
  expect(listed()).toContain(ACTIVE)
  expect(listed()).not.toContain('no-uuid')
})
