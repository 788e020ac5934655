// Synchronizes a connected headset or desk phone with the calls of the softphone, and handles its buttons. The shell
// accesses the device, so this does nothing in a browser.
import { getDefaultStore } from 'jotai'
import { setShellMessageListener } from '@/core/desktop/shell-link'
import { EARLY_CLICK_MS } from '@/core/page/accidental-clicks'
import { getShellBridge } from '@/core/platform/platform'
import { isCallUnanswered } from '@/core/settings/call-status'
import type { CallAction } from '@/telephony/calls/call-actions'
import {
  callActionsAtom,
  callListAtom,
  currentCallAtom,
  getCall,
  getCalls,
  getCurrentCall,
  getPendingInvitation,
  pendingInvitationAtom,
} from '@/telephony/calls/call-list'
import { currentCallOrConferenceAtom, getCurrentCallOrConference } from '@/telephony/calls/call-or-conference'
import { hasCallEnded, isSoftphoneCall } from '@/telephony/calls/call-rules'
import { phoneActions } from '@/telephony/phone/phone-actions'
import type { PhoneCall } from '../../../bridge/calls'
import type { RemoteParty } from '../../../bridge/desk-phones'
import type { WindowBridge } from '../../../bridge/window-bridge'
import { getCallerIdentity } from '../caller-identity'
import { pendingCallAutoRejectReasonAtom } from '../incoming/auto-reject'
import { toHeadsetCallId } from './headset-call-id'

type DeviceCallState = 'incoming' | 'outgoing' | 'connected' | 'held'

/** The vendor's codes for the buttons of the device. */
const DeviceAction = {
  Accept: 1,
  Terminate: 2,
  Hold: 3,
  Resume: 4,
  Reject: 5,
  CallOut: 6,
  Mute: 8,
  Unmute: 9,
} as const

const store = getDefaultStore()

/** Connects the headset to the calls. Returns a function that disconnects it. */
export function connectHeadset(): () => void {
  const device = getShellBridge()?.yealinkDevice
  if (!device) return () => {}
  const headset = new Headset(device)
  const update = () => headset.update()
  const unsubscribers = [
    ...[callListAtom, currentCallAtom, pendingInvitationAtom, currentCallOrConferenceAtom].map(watchedAtom =>
      store.sub(watchedAtom, update),
    ),
    setShellMessageListener('yealink-device-call-action', (call, action) =>
      headset.handleButton(call, action),
    ),
    setShellMessageListener('yealink-device-attached', () => headset.resendAll()),
    () => headset.close(),
  ]
  // The device may still be ringing from before the page was reloaded.
  device.reset()
  update()
  return () => {
    for (const unsubscribe of unsubscribers) unsubscribe()
  }
}

class Headset {
  readonly #device: WindowBridge['yealinkDevice']
  /** The state of each call that was last sent to the device, by UUID. */
  readonly #sentStates = new Map<string, DeviceCallState>()
  #sentMute: string | undefined
  /** When the call ended on which the user was talking, or which they had dialed. */
  #lastConversationEndedAt = Number.NEGATIVE_INFINITY

  constructor(device: WindowBridge['yealinkDevice']) {
    this.#device = device
  }

  update(): void {
    for (const callUuid of this.#sentStates.keys())
      if (!getDeviceCallState(getCall(callUuid))) this.#end(callUuid)
    // Held calls are sent first, since the device supports only one active conversation.
    const calls = [...getCalls().values()].toSorted(
      (one, other) => Number(other.isOnHold) - Number(one.isOnHold),
    )
    for (const call of calls) this.#send(call)
    const callOrConference = getCurrentCallOrConference()
    const id = callOrConference && toHeadsetCallId(callOrConference.activeCall.callUuid)
    const mute = callOrConference && `${id} ${callOrConference.isMuted}`
    if (id !== undefined && mute !== this.#sentMute)
      this.#device.callMuteChanged(callOrConference?.isMuted === true, id)
    this.#sentMute = mute
  }

  /** Sends all calls again, for a device that has just been connected. */
  resendAll(): void {
    this.#sentStates.clear()
    this.#sentMute = undefined
    this.update()
  }

  close(): void {
    for (const callUuid of this.#sentStates.keys()) this.#end(callUuid)
  }

  #send(call: PhoneCall): void {
    const state = getDeviceCallState(call)
    const previous = this.#sentStates.get(call.callUuid)
    if (!state || state === previous) return
    const id = toHeadsetCallId(call.callUuid)
    const caller = getRemoteParty(call)
    this.#sentStates.set(call.callUuid, state)
    if (state === 'incoming') {
      this.#device.callRinging(true, id)
      this.#device.incomingCall(id, caller)
      return
    }
    if (!previous) this.#device.outboundCall(id, caller)
    if (state === 'held') this.#device.callHoldChanged(true, id, caller)
    else if (previous === 'held') this.#device.callHoldChanged(false, id, caller)
    else if (state === 'connected') this.#device.callStarted(id)
  }

  #end(callUuid: string): void {
    const id = toHeadsetCallId(callUuid)
    const state = this.#sentStates.get(callUuid)
    if (state === 'incoming') this.#device.callRinging(false, id)
    this.#device.callTerminated(id)
    this.#sentStates.delete(callUuid)
    if (state === 'connected' || state === 'outgoing') this.#lastConversationEndedAt = performance.now()
  }

  handleButton(id: number, action: number): void {
    if (action === DeviceAction.Mute || action === DeviceAction.Unmute) {
      // Muting applies to all calls of a conference, whichever call the device reports.
      const calls = getCurrentCallOrConference()?.calls ?? []
      for (const { callUuid } of calls) phoneActions.muteCall(callUuid, action === DeviceAction.Mute)
      return
    }
    // If the remote party hangs up just before the user does, the device reports the press for the next call.
    const isEnding = action === DeviceAction.Terminate || action === DeviceAction.Reject
    if (isEnding && performance.now() - this.#lastConversationEndedAt < EARLY_CLICK_MS) return
    const callUuid = [...this.#sentStates.keys()].find(uuid => toHeadsetCallId(uuid) === id)
    if (callUuid) void this.#runAction(callUuid, action)
  }

  async #runAction(callUuid: string, action: number): Promise<void> {
    const allowed = store.get(callActionsAtom).get(callUuid) ?? []
    const isAllowed = (...actions: CallAction[]) => actions.some(name => allowed.includes(name))
    switch (action) {
      case DeviceAction.Accept:
      case DeviceAction.CallOut:
        if (isAllowed('accept', 'endAndAccept')) await phoneActions.answerCall(callUuid)
        break
      case DeviceAction.Terminate:
        if (isAllowed('end')) await phoneActions.hangUp(callUuid)
        else if (isAllowed('reject')) await phoneActions.rejectCall(callUuid)
        break
      case DeviceAction.Reject:
        if (isAllowed('reject')) await phoneActions.rejectCall(callUuid)
        break
      case DeviceAction.Hold:
        if (isAllowed('hold')) await phoneActions.holdCall(callUuid, true)
        break
      case DeviceAction.Resume:
        if (isAllowed('resume', 'switch')) await phoneActions.holdCall(callUuid, false)
    }
  }
}

/** Returns the state of a call for the device, or `undefined` if the device should not know the call. */
function getDeviceCallState(call: PhoneCall | undefined): DeviceCallState | undefined {
  if (!call || !isSoftphoneCall(call) || hasCallEnded(call)) return undefined
  if (!isCallUnanswered(call.status)) return call.isOnHold ? 'held' : 'connected'
  if (call.direction === 'outbound') return 'outgoing'
  // Only the pending invitation rings on the device. An answered call becomes the current call before it is connected,
  // and must stay on the device meanwhile.
  const pendingInvitation = store.get(pendingCallAutoRejectReasonAtom) ? undefined : getPendingInvitation()
  const isCurrent = [pendingInvitation, getCurrentCall()].some(other => other?.callUuid === call.callUuid)
  return isCurrent ? 'incoming' : undefined
}

function getRemoteParty(call: PhoneCall): RemoteParty {
  const { name, number } = getCallerIdentity(call, true)
  return { name: name || 'Unknown', number }
}
