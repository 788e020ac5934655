/*
 * Checks the headset link in both directions: changes in the call list must reach the device as
 * commands, and button events from the device must run phone actions. `sent` collects the commands
 * and `performed` the actions. Both are emptied between steps, so an assertion covers just what
 * happened since the last one.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { mockShell } from '@/core/desktop/mock-shell'
import { enableWebPhoneForTest } from '@/core/settings/mock-web-phone'
import { changeAppSettings } from '@/core/settings/stored-settings'
import {
  addToConference,
  removeCall,
  setCurrentCall,
  setPendingInvitationUuid,
  updateCall,
  upsertCall,
} from '@/telephony/calls/call-list'
import { phoneActions } from '@/telephony/phone/phone-actions'
import type { PhoneCall } from '../../../bridge/calls'
import { clearMockCalls, mockCalls } from '../mock-calls'
import { connectHeadset } from './headset'
import { toHeadsetCallId } from './headset-call-id'

/**
 * The first eight digits give the device IDs 10 and 11, since the remaining digits are zero and
 * don't change the XOR.
 */
const [A, B] = ['0000000a-0000-0000-0000-000000000000', '0000000b-0000-0000-0000-000000000000']
const maria = { name: 'Maria Lopez', number: '+12025550101' }

let sent: unknown[][] = []
let shell: ReturnType<typeof mockShell>
let disconnect = () => {}
const performed = vi.fn()

beforeEach(() => {
  // The headset uses `performance.now()` to tell how long ago a conversation ended, and `press`
  // moves this clock.
  vi.useFakeTimers({ toFake: ['performance'] })
  shell = mockShell()
  // Reading a property yields a function that records its name and arguments, so the device's
  // methods needn't be listed.
  const device = new Proxy(
    {},
    {
      get:
        (_, name) =>
        (...values: unknown[]) =>
          void sent.push([name, ...values]),
    },
  )
  // Must precede `connectHeadset`, which does nothing if the shell offers no device.
  Object.assign(Object(window).vantri, { yealinkDevice: device })
  for (const name of ['answerCall', 'rejectCall', 'hangUp', 'holdCall', 'muteCall'] as const) {
    vi.spyOn(phoneActions, name).mockImplementation(async (...values: unknown[]) =>
      performed(name, ...values),
    )
  }
  mockCalls({})
  disconnect = connectHeadset()
  // Connecting resets the device, and that command would otherwise show up in the first assertion.
  sent = []
})
afterEach(() => {
  disconnect()
  clearMockCalls()
  performed.mockClear()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

const consumeSent = () => sent.splice(0)
const press = (id: number, action: number, delayMs = 500) => {
  // Hang-up presses soon after a conversation has ended are ignored, so by default some time
  // passes first.
  vi.advanceTimersByTime(delayMs)
  performed.mockClear()
  shell.sendToPage('yealink-device-call-action', id, action)
  // Needs no waiting: the headset calls the phone action synchronously, before its first `await`
  // pauses it.
  return performed.mock.calls
}
function ring(callUuid: string): void {
  const fields: Omit<PhoneCall, 'callUuid'> = {
    ...maria,
    status: 'RINGING',
    startTime: null,
    isOnHold: false,
    isMuted: false,
    callSource: 'softphone',
    direction: 'inbound',
  }
  // Sends nothing yet. An unanswered inbound call rings on the device once it is the pending
  // invitation, which the next line makes it.
  upsertCall({ ...fields, callUuid })
  setPendingInvitationUuid(callUuid)
}

it('derives a stable numeric ID from the UUID of a call', () => {
  // The four groups of eight digits are 1, 2, 4 and 8, and their XOR is 15.
  expect(toHeadsetCallId('00000001-0000-0002-0000-000400000008')).toBe(15)
  // XOR works on signed 32-bit numbers, so `ffffffff` becomes -1 and its absolute value 1.
  expect(toHeadsetCallId('ffffffff-0000-0000-0000-000000000000')).toBe(1)
  // `7fffffff` equals the divisor 2 ** 31 - 1, which leaves 0.
  expect(toHeadsetCallId('7fffffff-0000-0000-0000-000000000000')).toBe(0)
})

it('sends each state of a call to the device', () => {
  ring(A)
  expect(consumeSent()).toEqual([
    ['callRinging', true, 10],
    ['incomingCall', 10, maria],
  ])
  expect(press(10, 1)).toEqual([['answerCall', A]])
  updateCall(A, { status: 'CONNECTED' })
  setPendingInvitationUuid(null)
  setCurrentCall(A)
  expect(consumeSent()).toEqual([
    ['callStarted', 10],
    ['callMuteChanged', false, 10],
  ])
  // The call is already connected, so accepting is no longer allowed.
  expect(press(10, 1)).toEqual([])
  updateCall(A, { isOnHold: true })
  // Leaving hold is sent as a hold change, not as a second `callStarted`.
  updateCall(A, { isOnHold: false })
  updateCall(A, { isMuted: true })
  removeCall(A)
  expect(consumeSent()).toEqual([
    ['callHoldChanged', true, 10, maria],
    ['callHoldChanged', false, 10, maria],
    ['callMuteChanged', true, 10],
    ['callTerminated', 10],
  ])
})

it('stops ringing when the caller hangs up or the phone disconnects', () => {
  // A ringing call needs both commands. One that was answered gets just `callTerminated`, as in
  // the test above.
  const silence = (id: number) => [
    ['callRinging', false, id],
    ['callTerminated', id],
  ]
  ring(A)
  consumeSent()
  removeCall(A)
  expect(consumeSent()).toEqual(silence(10))
  ring(B)
  consumeSent()
  disconnect()
  expect(consumeSent()).toEqual(silence(11))
  expect(shell.getSubscribedNames()).toEqual([])
})

it('does not ring during "Do not disturb"', () => {
  enableWebPhoneForTest()
  changeAppSettings('webPhone', { doNotDisturbTimestamp: null })
  ring(A)
  // The call was never sent to the device, so its removal sends nothing either.
  removeCall(A)
  changeAppSettings('webPhone', { doNotDisturbTimestamp: undefined })
  expect(consumeSent()).toEqual([])
})

it('sends the current call to a device that is connected later', () => {
  mockCalls({ [A]: { direction: 'outbound' } })
  consumeSent()
  shell.sendToPage('yealink-device-attached')
  // Attaching forgets what was sent before, so the device first learns of the call and then that
  // it is connected.
  expect(consumeSent()).toEqual([
    ['outboundCall', 10, maria],
    ['callStarted', 10],
    ['callMuteChanged', false, 10],
  ])
})

it('runs only the actions that a call allows', () => {
  const [ACCEPT, TERMINATE, HOLD, RESUME, REJECT] = [1, 2, 3, 4, 5]
  ring(A)
  expect([HOLD, RESUME].flatMap(action => press(10, action))).toEqual([])
  // While an inbound call rings, both buttons reject it. For the outbound call below, Terminate
  // hangs up and Reject does nothing.
  expect([TERMINATE, REJECT].flatMap(action => press(10, action))).toEqual([
    ['rejectCall', A],
    ['rejectCall', A],
  ])
  mockCalls({ [A]: { status: 'RINGING', direction: 'outbound' }, [B]: { isOnHold: true } })
  expect([ACCEPT, REJECT, HOLD].flatMap(action => press(10, action))).toEqual([])
  expect(press(10, TERMINATE)).toEqual([['hangUp', A]])
  expect([ACCEPT, HOLD].flatMap(action => press(11, action))).toEqual([])
  expect(press(11, RESUME)).toEqual([['holdCall', B, false]])
})

it('mutes all calls of a conference, but holds and ends only the selected call', () => {
  mockCalls({ [A]: {}, [B]: {} })
  addToConference([A, B])
  // No call has ID 99. Muting ignores the reported ID and covers the whole conference, whereas
  // ending with that ID does nothing.
  expect(press(99, 8)).toEqual([
    ['muteCall', A, true],
    ['muteCall', B, true],
  ])
  expect(press(11, 3)).toEqual([['holdCall', B, true]])
  expect(press(11, 2)).toEqual([['hangUp', B]])
  expect(press(99, 2)).toEqual([])
})

it('does not end the call on hold if the other caller hangs up just before the press', () => {
  mockCalls({ [A]: {}, [B]: { isOnHold: true } })
  removeCall(A)
  // 400 ms after the conversation on A ended, the press is taken as meant for A. The next one
  // comes at 900 ms and ends B.
  expect(press(11, 2, 400)).toEqual([])
  expect(press(11, 2)).toEqual([['hangUp', B]])
})

it('ends the call if a second caller stops ringing just before the press', () => {
  mockCalls({ [A]: { status: 'RINGING' }, [B]: {} })
  removeCall(A)
  // A was still ringing, so its end doesn't count as the end of a conversation, and even a press
  // after 100 ms works.
  expect(press(11, 2, 100)).toEqual([['hangUp', B]])
})
