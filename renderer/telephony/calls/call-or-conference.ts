// The call that the user is on, or all calls of the conference that it belongs to. All code that shows, controls or
// ends "the call" uses this, so that it never mistakes a conference for its first call, or a waiting call for the
// current one.
import { atom, getDefaultStore } from 'jotai'
import type { PhoneCall } from '../../../bridge/calls'
import { activeCallUuidAtom, callListAtom, conferenceAtom } from './call-list'
import { hasCallEnded } from './call-rules'

/** Calls that are controlled together. */
export interface CombinedCallState {
  calls: readonly PhoneCall[]
  /** When the call was answered or the conference started. */
  startTime: Date | null
  /** Whether all of the calls are muted. */
  isMuted: boolean
  isOnHold: boolean
}

export interface CallOrConference extends CombinedCallState {
  /** In a conference, the call that receives the keypad tones. */
  activeCall: PhoneCall
  isConference: boolean
}

/** `undefined` if the user is on no call. The current call may be on hold or not answered yet. */
export const currentCallOrConferenceAtom = atom((get): CallOrConference | undefined => {
  const activeCallUuid = get(activeCallUuidAtom)
  if (!activeCallUuid) return undefined
  const conference = get(conferenceAtom)
  const members = conference?.callUuids.includes(activeCallUuid) ? conference.callUuids : [activeCallUuid]
  const calls = members
    .flatMap(callUuid => get(callListAtom).get(callUuid) ?? [])
    .filter(call => !hasCallEnded(call))
  const activeCall = calls.find(call => call.callUuid === activeCallUuid) ?? calls[0]
  if (!activeCall) return undefined
  const isConference = calls.length > 1
  const startTime = (isConference && conference?.startTime) || (activeCall.answeredAt ?? null)
  return { ...getCombinedCallState(calls, startTime), activeCall, isConference }
})

export function getCombinedCallState(calls: readonly PhoneCall[], startTime: Date | null): CombinedCallState {
  return {
    calls,
    startTime,
    isMuted: calls.every(call => call.isMuted),
    isOnHold: calls.every(call => call.isOnHold),
  }
}

export function getCurrentCallOrConference(): CallOrConference | undefined {
  return getDefaultStore().get(currentCallOrConferenceAtom)
}
