// Lists the calls on the user's desk phones. The app can show these calls but not control them.
import { getDefaultStore } from 'jotai'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import type { Extension } from '@/core/service/extensions'
import type { LineExtensionEventPayload } from '@/core/service/realtime-frames'
import { createUserLogger } from '@/core/session/use-logger'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { isCallPopupEnabled } from '@/core/settings/call-popup'
import { CallStatus } from '@/core/settings/call-status'
import { doNotDisturbEndAtom, isBeforeDoNotDisturbEnd } from '@/core/settings/do-not-disturb'
import { appSettingsAtom } from '@/core/settings/stored-settings'
import type { PhoneCall } from '../../../bridge/calls'
import {
  getCall,
  getCalls,
  removeCall,
  selectNextInvitationAfter,
  updateCall,
  upsertCall,
} from '../calls/call-list'
import { isSoftphoneCall, isUnansweredInbound } from '../calls/call-rules'
import { getContactFullName, getContactRecord } from '../calls/caller-contact'
import { consumeCanceledInvitation } from '../calls/canceled-invitations'
import { isCallDismissed, removeDismissedCall } from '../calls/dismissed-calls'
import { deskPhoneEventStreamStateAtom } from '../calls/lost-calls'
import { getSipClient, TransportConnectionState, transportConnectionStateAtom } from '../sip/sip-state'
import { DeskPhoneCallAnalytics } from './desk-phone-call-analytics'
import { type DeskPhoneEvent, type DeskPhoneEventStream, isEventForExtensions } from './desk-phone-events'
import { ReplayedEventFilter } from './replayed-event-filter'
import { rejectUnwantedSecondCall } from './second-calls'

type CallPayload = LineExtensionEventPayload & { call_uuid: string }

const store = getDefaultStore()
const logger = createUserLogger('Webphone')

/** Updates the call list from the events of the desk phones, until the returned function is called. */
export function syncDeskPhoneCallsFromEvents(eventStream: DeskPhoneEventStream): () => void {
  const deskPhones = new DeskPhoneCallAnalytics()
  const replayedEventFilter = new ReplayedEventFilter(eventStream.getConnectionAgeMs)
  let isRealtimeDown = false
  const updateEventGap = () => {
    // A softphone that is turned off is always disconnected, which is no outage.
    const isSipDown =
      store.get(appSettingsAtom).webPhone.isEnabled &&
      store.get(transportConnectionStateAtom) === TransportConnectionState.DISCONNECTED
    const isDisconnected = isRealtimeDown || isSipDown
    const { isDisconnected: wasDisconnected } = store.get(deskPhoneEventStreamStateAtom)
    if (isDisconnected && !wasDisconnected) {
      store.set(deskPhoneEventStreamStateAtom, {
        isDisconnected,
        lastDisconnectAt: Date.now(),
        confirmedCalls: new Set<string>(),
      })
    } else store.set(deskPhoneEventStreamStateAtom, gap => ({ ...gap, isDisconnected }))
  }
  let { pbxId } = store.get(userSessionDataAtom)
  const handlePbxChange = () => {
    const { pbxId: next } = store.get(userSessionDataAtom)
    if (next === pbxId) return
    pbxId = next
    // The events of the new PBX will not report the end of the calls on the former one.
    for (const { callUuid, callSource } of getCalls().values()) {
      if (callSource === 'deskphone') removeCall(callUuid)
    }
  }
  const unsubscribers = [
    eventStream.subscribe(frame => handleFrame(frame, deskPhones, replayedEventFilter)),
    eventStream.watchRealtimeConnection(isConnected => {
      isRealtimeDown = !isConnected
      updateEventGap()
    }),
    store.sub(transportConnectionStateAtom, updateEventGap),
    store.sub(appSettingsAtom, updateEventGap),
    store.sub(userSessionDataAtom, handlePbxChange),
    () => replayedEventFilter.close(),
  ]
  updateEventGap()
  return () => {
    for (const unsubscribe of unsubscribers) unsubscribe()
  }
}

function handleFrame(
  frame: DeskPhoneEvent,
  deskPhones: DeskPhoneCallAnalytics,
  replayedEventFilter: ReplayedEventFilter,
): void {
  const { eventType, payload } = frame
  const { call_uuid: callUuid } = payload ?? {}
  if (!callUuid || !isEventForExtensions({ ...payload }, findOwnExtensions())) return
  const knownPayload = { ...payload, call_uuid: callUuid }
  if (eventType !== 'LINE_EXTENSION_RINGING') {
    const happenedAt = Date.parse(frame.eventTimestamp ?? '') || Date.now()
    track(eventType, happenedAt, knownPayload, deskPhones)
  }
  const isNew = !getCall(callUuid) && !getSipClient()?.getCall(callUuid)
  replayedEventFilter.handleEvent(callUuid, frame, isNew, () => applyFrame(eventType, knownPayload))
}

function applyFrame(eventType: DeskPhoneEvent['eventType'], payload: CallPayload): void {
  const { call_uuid: callUuid } = payload
  switch (eventType) {
    case 'LINE_EXTENSION_RINGING':
      // Without the popup, no new calls are listed. Listed ones are still updated.
      if (isCallPopupEnabled()) ring(payload)
      break
    case 'LINE_EXTENSION_ANSWERED':
      answer(callUuid)
      break
    case 'LINE_EXTENSION_HANGUP':
      removeDismissedCall(callUuid)
      consumeCanceledInvitation(callUuid)
      // Softphone calls are removed when their session ends.
      if (getCall(callUuid)?.callSource === 'deskphone') removeCall(callUuid)
      break
  }
}

function ring(payload: CallPayload): void {
  const { call_uuid: callUuid, vantri_direction: direction } = payload
  if (direction !== 'inbound') return
  const session = getSipClient()?.getCall(callUuid)
  const isQueueCall = Boolean(payload.cc_queue) && payload.extension_number === ''
  if (rejectUnwantedSecondCall({ callUuid, isQueueCall, session })) return
  const contactInfo = findContact(payload)
  const listed = getCall(callUuid)
  if (listed) {
    const isNew = listed.status === CallStatus.INITIAL
    // The softphone's invitation contains less information about the caller.
    const newFields = { ...getOfficeFields(payload), ...(contactInfo && { contactInfo }) }
    if (isNew || Object.keys(newFields).length > 0) {
      updateCall(callUuid, { ...(isNew && { status: CallStatus.RINGING }), ...newFields })
    }
    return
  }
  const isDoNotDisturb = isBeforeDoNotDisturbEnd(store.get(doNotDisturbEndAtom))
  if (isDoNotDisturb || isCallDismissed(callUuid)) {
    logger.info('Ignoring desk phone call', {
      callUuid,
      reason: isDoNotDisturb ? 'Do Not Disturb' : 'dismissed',
    })
    return
  }
  upsertCall(createCall(payload, session ? 'softphone' : 'deskphone', contactInfo))
}

/** Marks a call as answered on the desk phone. The event is also sent for calls that were answered on the softphone. */
function answer(callUuid: string): void {
  const call = getCall(callUuid) ?? consumeCanceledInvitation(callUuid)
  if (!call || (isSoftphoneCall(call) && !isAnsweredOnDeskPhone(call))) return
  upsertCall({
    ...call,
    callSource: 'deskphone',
    status: CallStatus.CONNECTED,
    startTime: call.startTime ?? new Date(),
    answeredAt: call.answeredAt ?? new Date(),
  })
  selectNextInvitationAfter(callUuid)
}

/**
 * Returns whether the call was answered on the desk phone. Only the desktop app lists such calls. It has a single page,
 * so the call can't have been answered in another tab.
 */
function isAnsweredOnDeskPhone(call: PhoneCall): boolean {
  return isCallPopupEnabled() && isUnansweredInbound(call)
}

function createCall(
  payload: CallPayload,
  callSource: PhoneCall['callSource'],
  contactInfo: PhoneCall['contactInfo'],
): PhoneCall {
  return {
    callUuid: payload.call_uuid,
    status: CallStatus.RINGING,
    number: payload._vantri_phoneNumber || 'Unknown',
    name: getContactFullName(contactInfo) || payload.caller_id_name || 'Unknown Caller',
    startTime: new Date(),
    isOnHold: false,
    isMuted: false,
    callSource,
    direction: 'inbound',
    ...(contactInfo && { contactInfo }),
    ...getOfficeFields(payload),
  }
}

/** Returns the number of the office that was dialed, and the extension that rings. */
function getOfficeFields(payload: CallPayload): Partial<PhoneCall> {
  const { extension_number: extensionNumber, extension_name: extensionName } = payload
  const { vantri_destination: destinationNumber } = payload
  return {
    ...(destinationNumber && { destinationNumber }),
    ...(extensionNumber && { extensionNumber: String(extensionNumber) }),
    ...(extensionName && { extensionName }),
  }
}

function findContact(payload: LineExtensionEventPayload): PhoneCall['contactInfo'] {
  const prefersVersion2 = store.get(userSessionDataAtom).pbx?.features.is_selvane === true
  return getContactRecord(payload._vantri_contacts, prefersVersion2)
}

function findOwnExtensions(): Extension[] {
  const { pbxExtensions = [], currentUserExtension } = store.get(userSessionDataAtom)
  return currentUserExtension ? [...pbxExtensions, currentUserExtension] : pbxExtensions
}

/** Tracks the call in analytics. The session of a softphone call does that itself, even shortly after the call. */
function track(
  eventType: 'LINE_EXTENSION_ANSWERED' | 'LINE_EXTENSION_HANGUP',
  happenedAt: number,
  { call_uuid: callUuid, vantri_direction: direction }: CallPayload,
  deskPhones: DeskPhoneCallAnalytics,
): void {
  const client = getSipClient()
  const listed = getCall(callUuid)
  if (client?.getCall(callUuid) || client?.hadCall(callUuid) || listed?.callSource === 'softphone') return
  const callDetails = { callUuid, direction, happenedAt, startedAt: listed?.startTime?.getTime() }
  const outcome =
    eventType === 'LINE_EXTENSION_ANSWERED' ? deskPhones.connect(callDetails) : deskPhones.stop(callDetails)
  if (outcome) telemetry.track(AnalyticsNamespace.SIP_CLIENT, outcome.event, outcome.fields)
}
