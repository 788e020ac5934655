// Status texts of the calls in the navigation: a full one, and a short one for the collapsed navigation.
import type { ParseKeys, TFunction } from 'i18next'
import { CallStatus, isCallUnanswered } from '@/core/settings/call-status'
import type { PhoneCall } from '../../../bridge/calls'

type ActiveCallCardState = 'ringing' | 'connected' | 'onHold'

export function getCallCardVariant(isRinging: boolean, isOnHold: boolean): ActiveCallCardState {
  if (isRinging) return 'ringing'
  return isOnHold ? 'onHold' : 'connected'
}

interface StatusText {
  short: string
  full: string
}

type StatusKey = Extract<ParseKeys, `callStatus.${string}`>

type CallState = Pick<PhoneCall, 'callSource' | 'status' | 'isOnHold' | 'answeredAt' | 'isAwaitingMedia'>

/** Returns the texts for the status of a call. `elapsed` is the formatted time since it was answered. */
export function getCallCardStatusTexts(
  call: CallState,
  isPbxConnected: boolean,
  elapsed: string,
  t: TFunction,
): StatusText {
  const getTexts = (short: StatusKey, full: StatusKey) => ({ short: t(short), full: t(full) })
  if (call.callSource === 'deskphone') return getTexts('callStatus.shortDesk', 'callStatus.onDeskPhone')
  if (!isPbxConnected) return getTexts('callStatus.reconnecting', 'callStatus.reconnecting')
  if (call.status === CallStatus.CONNECTING) return getTexts('callStatus.shortDial', 'callStatus.dialing')
  if (isCallUnanswered(call.status)) return getTexts('callStatus.shortRing', 'callStatus.ringing')
  if (call.isOnHold) return getTexts('callStatus.shortHold', 'callStatus.onHold')
  if (!call.answeredAt || call.isAwaitingMedia)
    return getTexts('callStatus.shortConn', 'callStatus.connecting')
  return {
    short: elapsed,
    full: t('callStatus.connectedWithDuration', { replace: { duration: elapsed } }),
  }
}
