// Reports the state of the phone when its page re-renders endlessly, since the error alone doesn't show the cause.
import { getDefaultStore } from 'jotai'
import { useEffect, useEffectEvent } from 'react'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { queryClient } from '@/core/cache/query-client'
import { addBreadcrumb } from '@/core/logging/crash-reports'
import { AppRoute } from '@/core/page/app-route'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import { contactSourcesQuery, infiniteContactListQuery } from '@/people/contacts/contact-queries'
import { hasStoredContactSource } from '@/people/contacts/selected-source'
import {
  callListAtom,
  conferenceAtom,
  currentCallAtom,
  pendingInvitationAtom,
} from '@/telephony/calls/call-list'
import { isAtMaxCallLimit } from '@/telephony/calls/call-rules'
import { webphoneStatusAtom } from '@/telephony/phone/phone-status'
import { sipRegistrationErrorAtom } from '@/telephony/sip/sip-state'
import { isAnyModalOpenAtom } from '@/ui/dialog/modal-state'

const REPORT_INTERVAL_MS = 30_000
/** React's error message. Production builds contain only its number. */
const RENDER_LOOP_ERROR = /Maximum update depth exceeded|(?:error #|invariant=)185(?!\d)/

interface TypedState {
  activeTab: string
  /** Search text of the contacts. */
  search: string
  phoneNumberLength: number
  hasAutoDialNumber: boolean
}

export function useRenderLoopReporter({ search, ...typed }: TypedState): void {
  const report = useEffectEvent(() => {
    const snapshot = {
      ...typed,
      searchValueLength: search.length,
      ...getPhoneSnapshot(),
      ...getContactsSnapshot(search),
      isOnline: navigator.onLine,
    }
    telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.MaxUpdateDepthDetected, snapshot)
    addBreadcrumb({
      category: 'webphone',
      level: 'error',
      message: 'Render loop: Maximum update depth exceeded',
      data: snapshot,
    })
  })
  useEffect(() => {
    let lastReportAt = Number.NEGATIVE_INFINITY
    const handleError = ({ message, error }: ErrorEvent) => {
      const texts = [message, error instanceof Error ? error.message : '']
      const isOnPhonePage = window.location.pathname.includes(AppRoute.WEB_PHONE)
      if (!isOnPhonePage || !texts.some(text => RENDER_LOOP_ERROR.test(text))) return
      if (Date.now() - lastReportAt < REPORT_INTERVAL_MS) return
      lastReportAt = Date.now()
      report()
    }
    window.addEventListener('error', handleError)
    return () => window.removeEventListener('error', handleError)
  }, [])
}

function getContactsSnapshot(search: string) {
  const pbxId = getCurrentPbxId() ?? 0
  const sources = queryClient.getQueryState(contactSourcesQuery(pbxId).queryKey)
  const list = queryClient.getQueryState(infiniteContactListQuery(pbxId, { search }).queryKey)
  return {
    contactSourcesLoadingState: sources?.status ?? 'none',
    contactsListLoadingState: list?.status ?? 'none',
    hasSelectedContactSource: hasStoredContactSource(pbxId),
    hasContactSources: Boolean(sources?.data?.length),
  }
}

function getPhoneSnapshot() {
  const { get } = getDefaultStore()
  const calls = get(callListAtom)
  return {
    phoneStatus: get(webphoneStatusAtom),
    hasActiveCall: get(currentCallAtom) !== undefined,
    hasPendingInvitation: get(pendingInvitationAtom) !== undefined,
    callListLength: calls.size,
    conferencedCallsLength: get(conferenceAtom)?.callUuids.length ?? 0,
    isAtMaxCallLimit: isAtMaxCallLimit(calls),
    hasRegistrationError: Boolean(get(sipRegistrationErrorAtom)),
    isAnyModalOpen: get(isAnyModalOpenAtom),
  }
}
