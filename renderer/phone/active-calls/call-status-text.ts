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

type Moment = Pick<PhoneCall, 'callSource' | 'status' | 'isOnHold' | 'answeredAt' | 'isAwaitingMedia'>

/** Returns the texts for the status of a call. `elapsed` is the formatted time since it was answered. */
export function getCallCardStatusText(
  call: Moment,
  isLineUp: boolean,
  elapsed: string,
  t: TFunction,
): StatusText {
  const say = (short: StatusKey, full: StatusKey) => ({ short: t(short), full: t(full) })
  if (call.callSource === 'deskphone') return say('callStatus.shortDesk', 'callStatus.onDeskPhone')
  if (!isLineUp) return say('callStatus.reconnecting', 'callStatus.reconnecting')
  if (call.status === CallStatus.CONNECTING) return say('callStatus.shortDial', 'callStatus.dialing')
  if (isCallUnanswered(call.status)) return say('callStatus.shortRing', 'callStatus.ringing')
  if (call.isOnHold) return say('callStatus.shortHold', 'callStatus.onHold')
  if (!call.answeredAt || call.isAwaitingMedia) return say('callStatus.shortConn', 'callStatus.connecting')
  return {
    short: elapsed,
    full: t('callStatus.connectedWithDuration', { replace: { duration: elapsed } }),
  }
}
