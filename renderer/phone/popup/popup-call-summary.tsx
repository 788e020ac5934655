/*
 * Shows who is calling and how the call is going, both in a collapsed row and at the top of the
 * expanded card. The name and second line depend on whether the call is a page or intercom. The
 * progress text combines a translated status with the elapsed time, and the checks that choose the
 * status depend on their order.
 */
import { ChevronDown, ChevronUp } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useSharedVariable } from '@/core/desktop/shared-variables'
import { useElapsedTime } from '@/core/page/elapsed-time'
import { CallStatus, isCallUnanswered } from '@/core/settings/call-status'
import { getContactFullName } from '@/telephony/calls/caller-contact'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import type { PhoneCall } from '../../../bridge/calls'
import styles from './popup-call-summary.module.css'
import { PopupPersonSummary } from './popup-person-summary'
import { LazyCallerNumber } from './preloaded-components'

interface PopupCallSummaryProps {
  call: PhoneCall
  isExpanded: boolean
  /** Missing if the call is always expanded. */
  onToggle?: (() => void) | undefined
}

/** Shows the remote party and the status of the call. */
export function PopupCallSummary({ call, isExpanded, onToggle }: PopupCallSummaryProps) {
  const { t } = useTranslation()
  const { contactInfo, isPageOrIntercom, extensionNumber } = call
  // An empty contact number also falls back to the number of the call.
  const number = contactInfo?.phone_number || call.number
  // Without an extension number, a page or intercom has no second line. For other calls, the
  // contact's name wins over the name sent with the call.
  const [title, line] = isPageOrIntercom
    ? [t('popup.callItem.pageIntercom'), extensionNumber && `Ext ${extensionNumber}`]
    : [
        getContactFullName(contactInfo) || call.name || t('popup.callItem.unknownCaller'),
        <LazyCallerNumber key={number} number={number} />,
      ]
  return (
    <div className={styles.summary} data-expanded={isExpanded || undefined}>
      <PopupPersonSummary name={title} line={line} isLarge={isExpanded} />
      <CallProgress call={call} />
      {onToggle && (
        <IconButton
          size="sm"
          variant={IconButtonVariant.Default_100}
          actionIcon={isExpanded ? ChevronUp : ChevronDown}
          ariaLabel={t('popup.callItem.callDetails')}
          aria-expanded={isExpanded}
          onClick={onToggle}
        />
      )}
    </div>
  )
}

/** A separate component, so that only this text re-renders every second. */
function CallProgress({ call }: { call: PhoneCall }) {
  const { t } = useTranslation()
  const [isPhoneReady] = useSharedVariable('SipConnected', false)
  // Counts from the answer once there is one, and from the start of the call before that.
  const elapsed = useElapsedTime(call.answeredAt ?? call.startTime)
  return (
    <span className={styles.progress} data-state={findState(call)}>
      {t(findStatusKey(call, isPhoneReady))} [{elapsed}]
    </span>
  )
}

/**
 * Hold is checked first, because a held call can still have the status CONNECTED.
 */
function findState({ status, isOnHold }: PhoneCall) {
  if (isOnHold) return 'held'
  return status === CallStatus.CONNECTED ? 'connected' : undefined
}

/**
 * The first match wins. A held softphone call shows "reconnecting" while the phone is
 * disconnected, and "onHold" once it is back.
 */
function findStatusKey(call: PhoneCall, isPhoneReady: boolean) {
  const { callSource, status, isOnHold, isAwaitingMedia } = call
  if (callSource === 'softphone' && status === CallStatus.CONNECTED && !isPhoneReady) {
    return 'callStatus.reconnecting'
  }
  if (isOnHold) return 'callStatus.onHold'
  if (isAwaitingMedia) return 'callStatus.connecting'
  // Connected softphone calls have already returned above if the phone isn't ready, so "deskPhone"
  // is left for calls from another source.
  if (status === CallStatus.CONNECTED) return isPhoneReady ? 'callStatus.connected' : 'callStatus.deskPhone'
  // The status CONNECTING is shown as "dialing". The text "connecting" stands for a call that
  // awaits media, or for a status that no check here matches.
  if (status === CallStatus.CONNECTING) return 'callStatus.dialing'
  return isCallUnanswered(status) ? 'callStatus.ringing' : 'callStatus.connecting'
}
