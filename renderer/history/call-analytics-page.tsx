import { Phone } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { useUserSession } from '@/core/session/use-user-session'
import { useToggleListPanelBySelection } from '@/ui/list/list-panel'
import { NoSelection } from '@/ui/list/no-selection'
import { ResponsivePage } from '@/ui/list/responsive-page'
import { TranscribedCallDetails } from './analytics/transcribed-call'
import { TranscribedCallList } from './analytics/transcribed-call-list'

/** Lists the transcribed calls of the PBX beside the call whose id is in the URL. */
export function CallAnalyticsPage() {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  const callId = Number(useParams().callId) || undefined
  useToggleListPanelBySelection(callId)
  if (pbxId === undefined) return null
  return (
    <ResponsivePage
      openRecordId={callId}
      listPanel={<TranscribedCallList pbxId={pbxId} selectedId={callId} />}
      detailPanel={
        callId ? (
          <TranscribedCallDetails key={callId} pbxId={pbxId} callId={callId} />
        ) : (
          <NoSelection icon={Phone} message={t('callAnalytics.empty.noCallSelected')} />
        )
      }
    />
  )
}
