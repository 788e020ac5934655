/*
 * Feeds syncDeskPhoneCallsFromEvents from a fake event stream and checks the resulting call list
 * and tracked analytics. The stream hands its callbacks to the test, which then plays the part of
 * the service: it sends ringing, answered and hangup frames or drops the realtime connection. Fake
 * timers make durations and the connection's age exact. Calls, settings and session data live in
 * stores shared by the tests, so each test must leave them as the next one expects.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { telemetry } from '@/core/analytics/tracker'
import type { LineExtensionEventPayload } from '@/core/service/realtime-frames'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { callPopSettingAtom } from '@/core/settings/call-popup'
import { setDoNotDisturb } from '@/core/settings/do-not-disturb'
import { changeAppSettings } from '@/core/settings/stored-settings'
import { getCall, getCalls, removeCall, upsertCall } from '../calls/call-list'
import { deskPhoneEventStreamStateAtom } from '../calls/lost-calls'
import { transportConnectionStateAtom } from '../sip/sip-state'
import { syncDeskPhoneCallsFromEvents } from './desk-phone-calls'
import type { DeskPhoneEvent } from './desk-phone-events'
import { phoneActions } from './phone-actions'
import { handleSipSessionState } from './session-events'

const MINUTE_MS = 60_000
const OWN = { id: 1, uuid: 'own-uuid', number: '1001', name: 'Anna', type: 'ExtensionLine' }

const store = getDefaultStore()

let sendFrame: (frame: DeskPhoneEvent) => void
let setConnected: (isConnected: boolean) => void
let stopWatching: () => void
let connectedAt: number

beforeEach(() => {
  vi.useFakeTimers()
  // With zero, the connection looks decades old and a ring is applied at once. A test that sets
  // this to the current time gets the events of unlisted calls held back first.
  connectedAt = 0
  vi.spyOn(telemetry, 'track')
  vi.stubGlobal('vantri', {})
  store.set(callPopSettingAtom, { callPopEnabled: true })
  store.set(userSessionDataAtom, { pbxId: 7, currentUserExtension: OWN })
  stopWatching = syncDeskPhoneCallsFromEvents({
    subscribe: onFrame => {
      sendFrame = onFrame
      return () => {}
    },
    watchRealtimeConnection: onChange => {
      setConnected = onChange
      onChange(true)
      return () => {}
    },
    getConnectionAgeMs: () => Date.now() - connectedAt,
  })
})
afterEach(() => {
  // Unsubscribing comes first, so that the resets below no longer run the handlers under test.
  stopWatching()
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
  setDoNotDisturb()
  changeAppSettings('webPhone', { hasCallWaiting: true, isEnabled: false })
  store.set(transportConnectionStateAtom, 'INITIAL')
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

function ring(call_uuid: string, payload: LineExtensionEventPayload = {}): void {
  const direct = { extension_number: '1001', vantri_direction: 'inbound' } as const
  // The payload is spread last, so a test can replace the extension or direction that would
  // otherwise make this an inbound call for the user.
  sendFrame({ eventType: 'LINE_EXTENSION_RINGING', payload: { call_uuid, ...direct, ...payload } })
}
const answer = (call_uuid: string) =>
  sendFrame({
    eventType: 'LINE_EXTENSION_ANSWERED',
    payload: { call_uuid, extension_number: '1001', vantri_direction: 'inbound' },
  })
const hangUp = (call_uuid: string) =>
  sendFrame({
    eventType: 'LINE_EXTENSION_HANGUP',
    payload: { call_uuid, extension_number: '1001', vantri_direction: 'inbound' },
  })

const contact = {
  version: 1,
  phone_number: '5550199',
  contact_external_id: '9',
  name: { full: 'Lea Sommer' },
}

it('lists a call from its first ring to its end, and tracks each event once', () => {
  ring('a', { _vantri_phoneNumber: '5550199', caller_id_name: 'LEA', _vantri_contacts: [contact] })
  // The contact's full name wins over the caller ID name "LEA", which is only a fallback.
  expect(getCall('a')).toMatchObject({
    status: 'RINGING',
    callSource: 'deskphone',
    number: '5550199',
    name: 'Lea Sommer',
  })
  answer('a')
  answer('a')
  expect(getCall('a')?.status).toBe('CONNECTED')
  vi.advanceTimersByTime(MINUTE_MS)
  hangUp('a')
  hangUp('a')
  expect(getCalls().size).toBe(0)
  // The repeated answer and hangup add no entries, because the analytics remember which UUIDs have
  // connected or stopped. The ringing frame isn't tracked at all.
  expect(vi.mocked(telemetry.track).mock.calls).toEqual([
    ['sipc', 'call_connected', expect.objectContaining({ callUuid: 'a', transport: 'deskphone' })],
    ['sipc', 'call_ended', expect.objectContaining({ durationMs: MINUTE_MS })],
  ])
})

it('measures a call whose events are repeated after an outage', () => {
  const payload = { call_uuid: 'a', extension_number: '1001', vantri_direction: 'inbound' } as const
  const eventTimestamp = (minutes: number) => new Date(Date.now() - minutes * MINUTE_MS).toISOString()
  // Duration comes from the event timestamps, not from the arrival of the frames: answered 15
  // minutes ago and ended 5 minutes ago gives 10 minutes, although both arrive together. The call
  // was never listed, which doesn't matter because tracking runs before the list is touched.
  sendFrame({ eventType: 'LINE_EXTENSION_ANSWERED', eventTimestamp: eventTimestamp(15), payload })
  sendFrame({ eventType: 'LINE_EXTENSION_HANGUP', eventTimestamp: eventTimestamp(5), payload })
  expect(telemetry.track).toHaveBeenLastCalledWith(
    'sipc',
    'call_ended',
    expect.objectContaining({ durationMs: 10 * MINUTE_MS }),
  )
})

it.each(['event first', 'cancellation first'])(
  'keeps a call that rings on both phones and is answered on the desk: %s',
  order => {
    ring('a', { _vantri_phoneNumber: '5550199' })
    const ringing = getCall('a')
    // No SIP session exists here, so the ring lists the call as a desk phone call. Listing it
    // again as a softphone call imitates one that rings on both.
    if (ringing) upsertCall({ ...ringing, callSource: 'softphone' })
    const steps = [
      () => answer('a'),
      () => handleSipSessionState(Object({ callUuid: 'a', direction: 'inbound' }), 'Terminated'),
    ]
    // If the event comes first, the call already belongs to the desk phone when the SIP session
    // ends, and must stay. If the cancellation comes first, the answer has to bring the call back
    // from the canceled invitations, with its number.
    for (const step of order === 'event first' ? steps : steps.toReversed()) step()
    expect(getCall('a')).toMatchObject({ callSource: 'deskphone', status: 'CONNECTED', number: '5550199' })
    hangUp('a')
    expect(getCalls().size).toBe(0)
  },
)

it('ignores the answer event of a softphone call and of a call that is no longer listed', () => {
  ring('a')
  const ringing = getCall('a')
  // A connected softphone call is no longer an unanswered invitation, so the answer event must not
  // hand it to the desk phone.
  if (ringing) upsertCall({ ...ringing, callSource: 'softphone', status: 'CONNECTED' })
  answer('a')
  expect(getCall('a')?.callSource).toBe('softphone')
  removeCall('a')
  answer('a')
  expect(getCalls().size).toBe(0)
})

// The first two cases fail the check for the user's own extensions. The outbound call passes it
// and is dropped by the direction check when ringing.
it.each([
  ['a colleague’s extension', { extension_number: '1002' }],
  ['a queue call for a colleague', { extension_number: '', cc_queue: 'q', cc_agent: 'other@pbx' }],
  ['an outbound call', { vantri_direction: 'outbound' }],
] as const)('leaves out %s', (_what, payload) => {
  ring('a', payload)
  expect(getCalls().size).toBe(0)
})

it('lists a queue call for this user', () => {
  // A queue call has an empty extension number, so it is matched by its agent, whose part before
  // the "@" is the UUID of the user's extension.
  ring('a', { extension_number: '', cc_queue: 'q', cc_agent: 'own-uuid@pbx' })
  expect(getCalls().size).toBe(1)
})

it('adds the contact to a softphone call', () => {
  upsertCall({
    callUuid: 'a',
    status: 'RINGING',
    number: '5550199',
    name: null,
    startTime: new Date(),
    isOnHold: false,
    isMuted: false,
    callSource: 'softphone',
    direction: 'inbound',
  })
  changeAppSettings('webPhone', { isEnabled: true })
  // "Do not disturb" blocks only new calls. A listed call is updated before that check, so it
  // still gets its contact.
  setDoNotDisturb(0)
  ring('a', { _vantri_contacts: [contact] })
  expect(getCall('a')).toMatchObject({ callSource: 'softphone', contactInfo: contact })
  hangUp('a')
  // The hangup event removes only desk phone calls. A softphone call stays until its own session
  // ends.
  expect(getCalls().size).toBe(1)
})

it('lists no new calls during "do not disturb", and no dismissed calls', async () => {
  changeAppSettings('webPhone', { isEnabled: true })
  setDoNotDisturb(0)
  ring('a')
  expect(getCalls().size).toBe(0)
  setDoNotDisturb()
  ring('a')
  await phoneActions.dismissCall('a')
  ring('a')
  expect(getCalls().size).toBe(0)
  // The hangup also clears the dismissal, so the same UUID can be listed again afterwards.
  hangUp('a')
  ring('a')
  expect(getCalls().size).toBe(1)
})

it('removes ended calls even if the popup was turned off in the meantime', () => {
  ring('a')
  // Turning the popup off stops only ringing events from being applied: "b" is not listed, while
  // "a" can still be answered and removed.
  store.set(callPopSettingAtom, { callPopEnabled: false })
  ring('b')
  answer('a')
  expect([...getCalls().values()]).toMatchObject([{ callUuid: 'a', status: 'CONNECTED' }])
  hangUp('a')
  expect(getCalls().size).toBe(0)
})

it('lists no calls that started and ended during an outage, and does not change listed ones', async () => {
  const own = {
    number: '1',
    name: null,
    startTime: new Date(),
    isMuted: false,
    callSource: 'softphone',
  } as const
  upsertCall({ ...own, callUuid: 'held', status: 'CONNECTED', isOnHold: true, direction: 'inbound' })
  upsertCall({ ...own, callUuid: 'open', status: 'CONNECTED', isOnHold: false, direction: 'inbound' })
  // This snapshot is taken before "rejected" is added, so comparing against it later also proves
  // that the rejected call is gone.
  const previousCalls = [...getCalls().values()]
  upsertCall({ ...own, callUuid: 'rejected', status: 'RINGING', isOnHold: false, direction: 'inbound' })
  await phoneActions.rejectCall('rejected')
  changeAppSettings('webPhone', { hasCallWaiting: false })
  // The connection now counts as brand new, so the rings that follow may be repeats from an
  // outage. They change nothing until a second has passed. By then "over" has ended and is not
  // listed, and "answered" appears directly as connected.
  connectedAt = Date.now()
  for (const callUuid of ['held', 'rejected', 'over', 'answered', 'new']) ring(callUuid)
  answer('answered')
  hangUp('over')
  expect([...getCalls().values()]).toMatchObject(previousCalls)
  vi.advanceTimersByTime(1000)
  expect([...getCalls().values()].slice(2)).toMatchObject([
    { callUuid: 'answered', status: 'CONNECTED', callSource: 'deskphone' },
    { callUuid: 'new', status: 'RINGING' },
  ])
  changeAppSettings('webPhone', { hasCallWaiting: true })
  ring('held')
  expect(getCall('held')).toMatchObject(previousCalls[0] ?? {})
  vi.advanceTimersByTime(5000)
  changeAppSettings('webPhone', { hasCallWaiting: false })
  ring('later')
  expect(getCall('later')).toBeDefined()
})

it('removes a call after switching to another PBX', () => {
  ring('a')
  // Session data changes for other reasons too. With the same PBX ID, the calls must stay.
  store.set(userSessionDataAtom, session => ({ ...session, messagingEnabled: true }))
  expect(getCall('a')).toBeDefined()
  store.set(userSessionDataAtom, session => ({ ...session, pbxId: 8 }))
  expect(getCall('a')).toBeUndefined()
})

it('rejects a second call, but not forever after a lost hangup event', () => {
  ring('a')
  answer('a')
  ring('b')
  expect([...getCalls().keys()]).toEqual(['a'])
  vi.advanceTimersByTime(MINUTE_MS)
  // Losing the connection records the time and empties the set of confirmed calls. Reconnecting
  // changes only the disconnected flag, so the outage is still known afterwards.
  setConnected(false)
  setConnected(true)
  expect(store.get(deskPhoneEventStreamStateAtom)).toMatchObject({ isDisconnected: false })
  // One millisecond past five minutes since the outage, the unconfirmed call "a" no longer blocks
  // "c", though it stays listed.
  vi.advanceTimersByTime(5 * MINUTE_MS + 1)
  ring('c')
  expect([...getCalls().keys()]).toEqual(['a', 'c'])
  changeAppSettings('webPhone', { hasCallWaiting: false })
  ring('d')
  expect([...getCalls().keys()]).toEqual(['a', 'c', 'd'])
})

it('counts as disconnected only while the softphone is on', () => {
  const isDisconnected = () => store.get(deskPhoneEventStreamStateAtom).isDisconnected
  changeAppSettings('webPhone', { isEnabled: true })
  store.set(transportConnectionStateAtom, 'DISCONNECTED')
  expect(isDisconnected()).toBe(true)
  store.set(transportConnectionStateAtom, 'CONNECTED')
  expect(isDisconnected()).toBe(false)
  store.set(transportConnectionStateAtom, 'DISCONNECTED')
  // The transport is still disconnected here. Changing the setting alone must recompute the state,
  // since a softphone that is turned off is no outage.
  changeAppSettings('webPhone', { isEnabled: false })
  expect(isDisconnected()).toBe(false)
})
