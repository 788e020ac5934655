import { useAtomValue } from 'jotai'
import { UserRound } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { usePopupCallActions } from '@/core/desktop/popup-call-actions'
import { useSharedVariable } from '@/core/desktop/shared-variables'
import { UNDONE_BY_SECOND_CLICK } from '@/core/page/accidental-clicks'
import { getShellBridge } from '@/core/platform/platform'
import { patientInfoButtonBehaviorAtom } from '@/core/settings/call-popup'
import { isSoftphoneCall, isUnansweredInbound } from '@/telephony/calls/call-rules'
import { useExternalIdField, usePartnerBranding } from '@/ui/branding/use-partner-branding'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import type { PhoneCall } from '../../../bridge/calls'
import { useCallButtonGuard } from '../call-button-guard'
import { getContactExternalId, getPatientDisplayId } from '../contact-identity'
import { fillPersonLinkTemplate, hasPersonLinkValues } from '../person-link'
import { CallerDetailsList } from './caller-details-list'
import { getPopupCallActions } from './popup-call-actions'
import { PopupCallButtons } from './popup-call-buttons'
import { PopupCallSummary } from './popup-call-summary'
import styles from './popup-person-card.module.css'

interface PopupPersonCardProps {
  call: PhoneCall
  /** The uuids of all calls in the popup. */
  shownCallUuids: string
  /** Whether the call has just ended. The card then has no buttons. */
  hasEnded: boolean
  onCollapse?: (() => void) | undefined
}

/** Shows the expanded call with the caller's details and the buttons. */
export function PopupPersonCard({ call, shownCallUuids, hasEnded, onCollapse }: PopupPersonCardProps) {
  const [calls] = useSharedVariable('CallList', [])
  const [isPhoneReady] = useSharedVariable('SipConnected', false)
  const actions = getPopupCallActions(call, calls, isPhoneReady)
  return (
    <article
      // The card may appear under the pointer, or in the place of a call that has just ended. The buttons share one row,
      // so they move when their number changes. When the caller's details arrive, "Patient File" may take their place.
      ref={useCallButtonGuard([shownCallUuids, ...actions, call.contactInfo && 'details'].join(' '))}
      className={styles.card}
    >
      <PopupCallSummary call={call} isExpanded onToggle={onCollapse} />
      <PersonLinkButton call={call} isHidden={hasEnded} />
      <CallerDetailsList call={call} />
      {!hasEnded && <PopupCallButtons {...{ call, actions }} />}
    </article>
  )
}

/** Opens the caller's record in the practice software. If it is hidden, its place stays empty, so that nothing moves. */
function PersonLinkButton({ call, isHidden }: { call: PhoneCall; isHidden: boolean }) {
  const { t } = useTranslation()
  const { deepLinkPattern } = usePartnerBranding()
  const idField = useExternalIdField()
  const behavior = useAtomValue(patientInfoButtonBehaviorAtom)
  const { answerPhoneCall } = usePopupCallActions()
  const { contactInfo, callUuid, number } = call
  const values = {
    callerNumber: number,
    contactId: contactInfo && getContactExternalId(contactInfo, idField),
    patientDisplayId: contactInfo && getPatientDisplayId(contactInfo),
  }
  if (!hasPersonLinkValues(deepLinkPattern, values)) return null
  const open = () => {
    const bridge = getShellBridge()
    if (!bridge) return
    telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.PopupPatientDeepLinkClicked)
    // Only this call is answered, and only if it is still ringing.
    const isWaiting = isSoftphoneCall(call) && isUnansweredInbound(call)
    if (behavior === 'answer-then-deeplink' && isWaiting) answerPhoneCall(callUuid)
    const link = fillPersonLinkTemplate(deepLinkPattern, values)
    if (link) bridge.send('open-external-url', link)
  }
  return (
    <VantriButton
      variant={ButtonVariant.Brand}
      leftIcon={UserRound}
      style={{ visibility: isHidden ? 'hidden' : undefined }}
      {...UNDONE_BY_SECOND_CLICK}
      onClick={open}
    >
      {t('popup.personCard.patientFile')}
    </VantriButton>
  )
}
