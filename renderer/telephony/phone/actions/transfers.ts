import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { announce } from '@/core/announcements/announcer'
import { formatPhoneNumber, toDialableNumber } from '@/core/formats/phone-numbers'
import { createUserLogger } from '@/core/session/use-logger'
import { CallStatus } from '@/core/settings/call-status'
import { appI18n } from '@/core/texts/app-i18n'
import type { PhoneCall } from '../../../../bridge/calls'
import { getCall, updateCall } from '../../calls/call-list'
import { isSoftphoneCall } from '../../calls/call-rules'
import { PARK_TARGET_PREFIX } from '../../sip/presence'
import { getSipClient } from '../../sip/sip-state'
import {
  announceCallErrorWithoutToast,
  emitCallToastEvent,
  getCallLabel,
  tryAnnounceInPopup,
} from './messages'
import { findLineName, findTrackedParkingLotLabel, isTrackedParkingLot } from './names'

const logger = createUserLogger('Webphone')
/** Calls with a pending transfer. A second request would fail, because the call no longer exists by then. */
const pendingTransfers = new Set<string>()

/** Transfers a call to a number. Resolves to whether the PBX has accepted it. If not, the call continues. */
export async function transferCall(callUuid: string, target: string): Promise<boolean> {
  if (target.startsWith(PARK_TARGET_PREFIX)) {
    return parkCall(callUuid, target.slice(PARK_TARGET_PREFIX.length))
  }
  const number = toDialableNumber(target)
  // A plain transfer to an occupied parking lot would connect the two callers with each other.
  if (isTrackedParkingLot(number)) return parkCall(callUuid, number)
  const call = findTransferable(callUuid)
  if (!call) return false
  const transferToName = findLineName(number) ?? formatPhoneNumber(number)
  const notice = {
    operation: 'call_transferred',
    context: { callName: getCallLabel(call), transferToName },
  } as const
  const showFailure = () => emitCallToastEvent('Error', notice)
  const isDone = number !== '' && (await refer(call, number, showFailure))
  // If the call has ended in the meantime, the failed transfer is no error.
  if (isDone) emitCallToastEvent('Success', notice)
  else if (getCall(callUuid)) showFailure()
  else announce(appI18n.t('callAnnouncements.callEnded'))
  if (isDone) telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.ColdTransfer)
  return isDone
}

/** Parks a call in a parking lot, from which any phone can retrieve it. Resolves to whether the PBX has accepted it. */
export async function parkCall(callUuid: string, lotNumber: string): Promise<boolean> {
  const call = findTransferable(callUuid)
  if (!call) return false
  const parkingLotName = findTrackedParkingLotLabel(lotNumber) ?? lotNumber
  const context = { callName: getCallLabel(call), parkingLotName }
  // Calls can be parked from the popup, which shows no toasts.
  const showFailure = () => {
    emitCallToastEvent('Error', { operation: 'call_parked', context })
    announceCallErrorWithoutToast(appI18n.t('call.toast.callParkFailed', { replace: context }))
  }
  const isDone = lotNumber !== '' && (await refer(call, PARK_TARGET_PREFIX + lotNumber, showFailure))
  if (isDone) {
    emitCallToastEvent('Success', { operation: 'call_parked', context })
    tryAnnounceInPopup(appI18n.t('call.toast.callParked', { replace: context }), true)
  } else showFailure()
  return isDone
}

/**
 * Connects two remote parties with each other and ends the user's calls with them. Resolves to whether the PBX has
 * accepted it.
 */
export async function attendedTransferCall(callUuid: string, targetCallUuid: string): Promise<boolean> {
  const call = findTransferable(callUuid)
  const target = findTransferable(targetCallUuid)
  const client = getSipClient()
  const session = client?.getCall(callUuid)
  const targetSession = client?.getCall(targetCallUuid)
  if (!call || !target || !session || !targetSession) return false
  const context = { callName: getCallLabel(call), transferToName: getCallLabel(target) }
  const handleFailure = () => {
    markTransferred([callUuid, targetCallUuid], false)
    emitCallToastEvent('Error', { operation: 'call_transferred', context })
  }
  pendingTransfers.add(callUuid)
  markTransferred([callUuid, targetCallUuid], true)
  try {
    await session.joinTo(targetSession, handleFailure)
  } catch (error) {
    logger.warn('Attended transfer failed', { callUuid, error })
    handleFailure()
    return false
  } finally {
    pendingTransfers.delete(callUuid)
  }
  emitCallToastEvent('Success', { operation: 'call_transferred', context })
  telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.WarmTransfer)
  return true
}

function findTransferable(callUuid: string): PhoneCall | undefined {
  const call = getCall(callUuid)
  if (call?.status !== CallStatus.CONNECTED || pendingTransfers.has(callUuid)) return undefined
  if (isSoftphoneCall(call)) return call
  logger.warn('Cannot transfer desk phone call via SIP', { callUuid })
  return undefined
}

/**
 * Marks calls as transferred. This must happen before the request, because the PBX may end a call before it reports the
 * outcome.
 */
function markTransferred(callUuids: readonly string[], isTransferred: boolean): void {
  for (const callUuid of callUuids) updateCall(callUuid, { isTransferred })
}

/**
 * Transfers a call. Resolves to whether the PBX has accepted it. `onLateFailure` is called if the transfer fails
 * afterwards, for example because the number can't be reached. The call then continues.
 */
async function refer({ callUuid }: PhoneCall, target: string, onLateFailure: () => void): Promise<boolean> {
  const client = getSipClient()
  const session = client?.getCall(callUuid)
  if (!client || !session) return false
  pendingTransfers.add(callUuid)
  markTransferred([callUuid], true)
  try {
    await client.transferCall(session, target, () => {
      markTransferred([callUuid], false)
      onLateFailure()
    })
    return true
  } catch (error) {
    markTransferred([callUuid], false)
    logger.warn('Blind transfer failed', { callUuid, error })
    return false
  } finally {
    pendingTransfers.delete(callUuid)
  }
}
