// The calls on the user's desk phones. They are shown beside those of the softphone, never steered.
import { getDefaultStore } from 'jotai'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import type { Extension } from '@/core/service/extensions'
import type { LineExtensionEventPayload } from '@/core/service/realtime-frames'
import { createUserLogger } from '@/core/session/use-logger'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { isCallPopEnabled } from '@/core/settings/call-pop'
import { CallStatus } from '@/core/settings/call-status'
import { isDoNotDisturbOn } from '@/core/settings/do-not-disturb'
import { appSettingsAtom } from '@/core/settings/stored-settings'
import type { PhoneCall } from '../../../shell/bridge/contract'
import { changeCall, getCall, removeCall, upsertCall } from '../calls/call-list'
import { getContactFullName, getContactRecord } from '../calls/caller-contact'
import { forgetDismissedCall, isCallDismissed } from '../calls/dismissed-calls'
import { eventGapAtom } from '../calls/lost-calls'
import { getSipClient, TransportConnectionState, transportConnectionStateAtom } from '../sip/sip-state'
import { type DeskPhoneFrame, type DeskPhoneFrames, isFrameForUser } from './desk-phone-frames'
import { DeskPhoneTelemetry } from './desk-phone-telemetry'
import { refuseSecondCall } from './second-calls'

type KnownPayload = LineExtensionEventPayload & { call_uuid: string }

const store = getDefaultStore()
const logger = createUserLogger('Webphone')

/** Keeps the list for as long as it is followed; the result ends it. */
export function followDeskPhones(frames: DeskPhoneFrames): () => void {
  const deskPhones = new DeskPhoneTelemetry()
  let isRealtimeDown = false
  const noteGap = () => {
    // A softphone that was turned off stays disconnected for good, and is no gap.
    const isSipDown =
      store.get(appSettingsAtom).webPhone.isEnabled &&
      store.get(transportConnectionStateAtom) === TransportConnectionState.DISCONNECTED
    const isDisconnected = isRealtimeDown || isSipDown
    const { isDisconnected: wasDisconnected } = store.get(eventGapAtom)
    if (isDisconnected && !wasDisconnected) {
      store.set(eventGapAtom, {
        isDisconnected,
        lastDisconnectAt: Date.now(),
        confirmedCalls: new Set<string>(),
      })
    } else store.set(eventGapAtom, gap => ({ ...gap, isDisconnected }))
  }
  const endings = [
    frames.subscribe(frame => takeFrame(frame, deskPhones)),
    frames.followConnection(isConnected => {
      isRealtimeDown = !isConnected
      noteGap()
    }),
    store.sub(transportConnectionStateAtom, noteGap),
    store.sub(appSettingsAtom, noteGap),
  ]
  noteGap()
  return () => {
    for (const end of endings) end()
  }
}

function takeFrame({ eventType, payload }: DeskPhoneFrame, deskPhones: DeskPhoneTelemetry): void {
  const { call_uuid: callUuid } = payload ?? {}
  if (!callUuid || !isFrameForUser({ ...payload }, findOwnExtensions())) return
  const known = { ...payload, call_uuid: callUuid }
  if (eventType !== 'LINE_EXTENSION_RINGING') track(eventType, known, deskPhones)
  if (!isCallPopEnabled()) return
  switch (eventType) {
    case 'LINE_EXTENSION_RINGING':
      ring(known)
      break
    case 'LINE_EXTENSION_ANSWERED':
      answer(callUuid)
      break
    case 'LINE_EXTENSION_HANGUP':
      forgetDismissedCall(callUuid)
      // The softphone's own calls end with their session.
      if (getCall(callUuid)?.callSource === 'deskphone') removeCall(callUuid)
      break
  }
}

function ring(payload: KnownPayload): void {
  const { call_uuid: callUuid, vantri_direction: direction } = payload
  if (direction !== 'inbound') return
  const session = getSipClient()?.getCall(callUuid)
  const isQueueCall = Boolean(payload.cc_queue) && payload.extension_number === ''
  if (refuseSecondCall({ callUuid, isQueueCall, session })) return
  const contactInfo = findContact(payload)
  const listed = getCall(callUuid)
  if (listed) {
    const isNew = listed.status === CallStatus.INITIAL
    if (isNew || contactInfo) {
      changeCall(callUuid, {
        ...(isNew && { status: CallStatus.RINGING }),
        ...(contactInfo && { contactInfo }),
      })
    }
    return
  }
  const isUnwanted = isDoNotDisturbOn(store.get(appSettingsAtom).webPhone.doNotDisturbTimestamp)
  if (isUnwanted || isCallDismissed(callUuid)) {
    logger.info('Ignoring desk phone call', { callUuid, reason: isUnwanted ? 'Do Not Disturb' : 'dismissed' })
    return
  }
  upsertCall(describeCall(payload, session ? 'softphone' : 'deskphone', contactInfo))
}

function answer(callUuid: string): void {
  const call = getCall(callUuid)
  if (call?.callSource !== 'deskphone') return
  changeCall(callUuid, { status: CallStatus.CONNECTED, startTime: call.startTime ?? new Date() })
}

function describeCall(
  payload: KnownPayload,
  callSource: PhoneCall['callSource'],
  contactInfo: PhoneCall['contactInfo'],
): PhoneCall {
  const { extension_number: extensionNumber, extension_name: extensionName } = payload
  const { vantri_destination: destinationNumber } = payload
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

/** A call that the softphone carries, or carried a moment ago, is told by its session. */
function track(
  eventType: 'LINE_EXTENSION_ANSWERED' | 'LINE_EXTENSION_HANGUP',
  { call_uuid: callUuid, vantri_direction: direction }: KnownPayload,
  deskPhones: DeskPhoneTelemetry,
): void {
  const client = getSipClient()
  const listed = getCall(callUuid)
  if (client?.getCall(callUuid) || client?.hadCall(callUuid) || listed?.callSource === 'softphone') return
  const moment = { callUuid, direction, startedAt: listed?.startTime?.getTime() }
  const outcome =
    eventType === 'LINE_EXTENSION_ANSWERED' ? deskPhones.connect(moment) : deskPhones.stop(moment)
  if (outcome) telemetry.track(AnalyticsNamespace.SIP_CLIENT, outcome.event, outcome.fields)
}
