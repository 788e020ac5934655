// Whom the user is with: one caller, or a conference. Whatever shows, steers, leaves or plays "the call" asks here,
// so that nobody takes a conference for the first of its calls, or one that waits for the one that talks.
import { atom, getDefaultStore } from 'jotai'
import type { PhoneCall } from '../../../bridge/calls'
import { activeCallUuidAtom, callListAtom, conferenceAtom } from './call-list'
import { hasEnded } from './call-rules'

/** Calls that are steered as one. */
export interface CallGroup {
  calls: readonly PhoneCall[]
  /** When the conversation began: the call was answered, or the conference formed. */
  startTime: Date | null
  /** None of them hears the user. */
  isMuted: boolean
  isOnHold: boolean
}

export interface Conversation extends CallGroup {
  /** Of several, the one that hears the keypad. */
  activeCall: PhoneCall
  isConference: boolean
}

/** Undefined while the user is with nobody. It may be on hold, or still ring at the other end. */
export const conversationAtom = atom((get): Conversation | undefined => {
  const activeCallUuid = get(activeCallUuidAtom)
  if (!activeCallUuid) return undefined
  const conference = get(conferenceAtom)
  const members = conference?.callUuids.includes(activeCallUuid) ? conference.callUuids : [activeCallUuid]
  const calls = members
    .flatMap(callUuid => get(callListAtom).get(callUuid) ?? [])
    .filter(call => !hasEnded(call))
  const activeCall = calls.find(call => call.callUuid === activeCallUuid) ?? calls[0]
  if (!activeCall) return undefined
  const isConference = calls.length > 1
  const startTime = (isConference && conference?.startTime) || (activeCall.answeredAt ?? null)
  return { ...groupCalls(calls, startTime), activeCall, isConference }
})

export function groupCalls(calls: readonly PhoneCall[], startTime: Date | null): CallGroup {
  return {
    calls,
    startTime,
    isMuted: calls.every(call => call.isMuted),
    isOnHold: calls.every(call => call.isOnHold),
  }
}

export function getConversation(): Conversation | undefined {
  return getDefaultStore().get(conversationAtom)
}
