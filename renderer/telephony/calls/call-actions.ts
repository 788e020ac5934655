// Decides what the user can do with a call. All places with buttons for calls use this, so that they offer the same. The
// popup window has no phone of its own, so this file must not import the phone.
import type { ParseKeys } from 'i18next'
import type { PhoneCall } from '../../../bridge/calls'
import {
  hasCallEnded,
  isConnectedNotOnHold,
  isSoftphoneCall,
  isUnansweredInbound,
  isUnansweredOutbound,
} from './call-rules'

export type CallAction =
  | 'accept'
  | 'endAndAccept'
  | 'holdAndAccept'
  | 'parkAndAccept'
  | 'reject'
  | 'hold'
  | 'resume'
  /** Resumes the call and puts the current one on hold. */
  | 'switch'
  | 'mute'
  /** Transfers or parks the call. */
  | 'transfer'
  /** Connects the caller with the other one. */
  | 'joinCalls'
  | 'end'
  | 'dismiss'

/**
 * The text keys of the actions that each place shows while the call allows them. The phone page and the quick dial list
 * always show the same buttons, and disable them.
 */
export const callActionNames = {
  card: {
    accept: 'webPhone.tooltip.answerCall',
    hold: 'webPhone.tooltip.holdCall',
    resume: 'webPhone.tooltip.resumeCall',
    switch: 'webPhone.tooltip.switchToCall',
    mute: 'webPhone.tooltip.muteCall',
    joinCalls: 'webPhone.tooltip.warmTransfer',
    end: 'webPhone.tooltip.endCall',
  },
  dialog: {
    accept: 'incomingCallModal.acceptCall',
    endAndAccept: 'incomingCallModal.endAndAccept',
    holdAndAccept: 'incomingCallModal.holdAndAccept',
    parkAndAccept: 'incomingCallModal.parkAndAccept',
    reject: 'incomingCallModal.rejectCall',
  },
  popup: {
    accept: 'popupCallButtons.tooltip.accept',
    endAndAccept: 'popupCallButtons.tooltip.endAndAccept',
    holdAndAccept: 'popupCallButtons.tooltip.holdAndAccept',
    parkAndAccept: 'popupCallButtons.tooltip.parkAndAccept',
    reject: 'popupCallButtons.tooltip.reject',
    hold: 'callControlButton.hold',
    resume: 'popupCallButtons.tooltip.resume',
    switch: 'popupCallButtons.tooltip.switch',
    end: 'popupCallButtons.tooltip.end',
    dismiss: 'popup.callButtons.dismiss',
  },
} as const satisfies Record<string, Partial<Record<CallAction, ParseKeys>>>

/**
 * Returns what this call allows beside the user's other calls. `conferenceUuids` are the calls of the conference, if
 * there is one.
 */
export function getCallActions(
  call: PhoneCall,
  calls: readonly PhoneCall[],
  conferenceUuids: readonly string[],
): CallAction[] {
  if (!isSoftphoneCall(call)) return ['dismiss']
  if (hasCallEnded(call)) return []
  const others = findOtherCalls(call.callUuid, calls)
  const isTalking = others.some(isConnectedNotOnHold)
  const isBusy = isTalking || others.some(isUnansweredOutbound)
  const hasOtherCaller = findOtherCaller(call.callUuid, calls, conferenceUuids) !== undefined
  const allowIf = (condition: boolean, action: CallAction) => (condition ? [action] : [])
  if (isUnansweredInbound(call)) {
    return [
      isBusy ? 'endAndAccept' : 'accept',
      ...allowIf(isTalking || (!isBusy && others.length > 0), 'holdAndAccept'),
      ...allowIf(hasOtherCaller, 'parkAndAccept'),
      'reject',
    ]
  }
  if (isUnansweredOutbound(call)) return ['mute', 'end']
  const isAlone = !isInConference(call, calls, conferenceUuids)
  if (!call.isOnHold) return ['hold', 'mute', ...allowIf(isAlone, 'transfer'), 'end']
  return [
    isBusy ? 'switch' : 'resume',
    'mute',
    ...allowIf(isAlone && !isBusy, 'transfer'),
    ...allowIf(isAlone && hasOtherCaller, 'joinCalls'),
    'end',
  ]
}

/**
 * Returns the caller whom the user can park in favor of this call, or connect with its caller: the one that the user is
 * talking to, or else the one on hold. There is none if several callers come into question, as in a conference.
 */
export function findOtherCaller(
  callUuid: string,
  calls: readonly PhoneCall[],
  conferenceUuids: readonly string[],
): PhoneCall | undefined {
  const others = findOtherCalls(callUuid, calls)
  const talking = others.filter(isConnectedNotOnHold)
  const [caller, ...rest] = talking.length > 0 ? talking : others
  if (!caller || rest.length > 0 || isUnansweredOutbound(caller)) return undefined
  return isInConference(caller, calls, conferenceUuids) ? undefined : caller
}

/** Returns the user's other calls, without those that ring. Calls on a desk phone are controlled there. */
function findOtherCalls(callUuid: string, calls: readonly PhoneCall[]): PhoneCall[] {
  return calls.filter(
    call =>
      call.callUuid !== callUuid &&
      isSoftphoneCall(call) &&
      !hasCallEnded(call) &&
      !isUnansweredInbound(call),
  )
}

/** Returns whether the call is in a conference. The last remaining call of a conference isn't. */
function isInConference(
  { callUuid }: PhoneCall,
  calls: readonly PhoneCall[],
  conferenceUuids: readonly string[],
): boolean {
  const members = calls.filter(call => conferenceUuids.includes(call.callUuid) && !hasCallEnded(call))
  return members.length > 1 && members.some(member => member.callUuid === callUuid)
}
