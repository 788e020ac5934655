// The calls of this window, softphone and desk phone alike, in the order in which they came up. Whoever acts
// on an event reads them here at that moment; screens take the narrow hooks of `use-calls.ts`.
import { atom, getDefaultStore } from 'jotai'
import { createUserLogger } from '@/core/session/use-logger'
import type { PhoneCall } from '../../../bridge/calls'
import { type CallList, findNextActiveCall, findOldestRingingInbound } from './call-rules'

/** Calls that the softphone mixes, so that everybody hears everybody. Each keeps its own mute and hold. */
interface Conference {
  /** In the order in which they joined. */
  callUuids: readonly string[]
  startTime: Date
}

const store = getDefaultStore()
const logger = createUserLogger('WebphoneState')

export const callListAtom = atom<CallList>(new Map())
export const hasCallsAtom = atom(get => get(callListAtom).size > 0)

/** The call that the user talks on. */
export const activeCallUuidAtom = atom<string | null>(null)
export const activeCallAtom = atom(get => get(callListAtom).get(get(activeCallUuidAtom) ?? ''))

/** The incoming call that the user is asked about. */
export const pendingInvitationUuidAtom = atom<string | null>(null)
export const pendingInvitationAtom = atom(get => get(callListAtom).get(get(pendingInvitationUuidAtom) ?? ''))

export const conferenceAtom = atom<Conference | undefined>(undefined)

export function getCalls(): CallList {
  return store.get(callListAtom)
}

export function getCall(callUuid: string): PhoneCall | undefined {
  return getCalls().get(callUuid)
}

/** Lists the call, or replaces the record of a listed one in its place. */
export function upsertCall(call: PhoneCall): void {
  const { callUuid, status, direction, callSource, isOnHold } = call
  const previous = getCall(callUuid)
  store.set(callListAtom, calls => new Map(calls).set(callUuid, call))
  const fields = { callUuid, status, direction, callSource }
  if (!previous) logger.info('Call added to callList', fields)
  else if (previous.status !== status) {
    logger.info('Call status changed', { ...fields, previousStatus: previous.status })
  } else if (previous.isOnHold !== isOnHold) {
    logger.info('Call hold state changed', { ...fields, isOnHold })
  }
}

/** Does nothing to a call that isn't listed any more. */
export function changeCall(callUuid: string, fields: Partial<PhoneCall>): void {
  const call = getCall(callUuid)
  if (call) upsertCall({ ...call, ...fields })
}

/** Whoever was active or asked about gives way to the next. */
export function removeCall(callUuid: string): void {
  const call = getCall(callUuid)
  if (!call) return
  const wasActive = store.get(activeCallUuidAtom) === callUuid
  store.set(callListAtom, calls => new Map([...calls].filter(([uuid]) => uuid !== callUuid)))
  leaveConference(callUuid)
  if (wasActive) setActiveCall(findNextActiveCall(call, getCalls())?.callUuid ?? null)
  passOverInvitation(callUuid)
  logger.info('Call removed from callList', { callUuid, status: call.status, callSource: call.callSource })
}

/** The user has decided about this invitation, or it has gone: the next one is asked about. */
export function passOverInvitation(callUuid: string): void {
  if (store.get(pendingInvitationUuidAtom) !== callUuid) return
  const others = new Map([...getCalls()].filter(([uuid]) => uuid !== callUuid))
  setPendingInvitation(findOldestRingingInbound(others)?.callUuid ?? null)
}

export function getActiveCall(): PhoneCall | undefined {
  return store.get(activeCallAtom)
}

export function setActiveCall(callUuid: string | null): void {
  if (store.get(activeCallUuidAtom) === callUuid) return
  store.set(activeCallUuidAtom, callUuid)
  logger.info('Active call changed', { callUuid })
}

export function getPendingInvitation(): PhoneCall | undefined {
  return store.get(pendingInvitationAtom)
}

export function setPendingInvitation(callUuid: string | null): void {
  if (store.get(pendingInvitationUuidAtom) === callUuid) return
  store.set(pendingInvitationUuidAtom, callUuid)
  logger.info('Pending invitation changed', { callUuid })
}

export function getConference(): Conference | undefined {
  return store.get(conferenceAtom)
}

/** Begins a conference with these calls, or takes them into the running one. */
export function joinConference(callUuids: readonly string[]): void {
  if (callUuids.length === 0) return
  store.set(conferenceAtom, conference => ({
    callUuids: [...new Set([...(conference?.callUuids ?? []), ...callUuids])],
    startTime: conference?.startTime ?? new Date(),
  }))
}

/** The calls stay; nobody mixes them any more. */
export function endConference(): void {
  store.set(conferenceAtom, undefined)
}

function leaveConference(callUuid: string): void {
  store.set(conferenceAtom, conference => {
    if (!conference?.callUuids.includes(callUuid)) return conference
    const callUuids = conference.callUuids.filter(uuid => uuid !== callUuid)
    return callUuids.length > 0 ? { ...conference, callUuids } : undefined
  })
}
