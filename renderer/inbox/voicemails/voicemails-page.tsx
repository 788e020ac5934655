import { Voicemail } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { useUserSession } from '@/core/session/use-user-session'
import { useToggleListPanelBySelection } from '@/ui/list/list-panel'
import { NoSelection } from '@/ui/list/no-selection'
import { ResponsivePage } from '@/ui/list/responsive-page'
import { VoicemailDetails } from './details/voicemail-details'
import { VoicemailList } from './list/voicemail-list'

/** Lists the voicemails that the user can access beside the voicemail whose id is in the URL. */
export function VoicemailsPage() {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  const voicemailId = Number(useParams().voicemailId) || undefined
  useToggleListPanelBySelection(voicemailId)
  if (pbxId === undefined) return null
  return (
    <ResponsivePage
      openRecordId={voicemailId}
      listPanel={<VoicemailList pbxId={pbxId} selectedId={voicemailId} />}
      detailPanel={
        voicemailId ? (
          <VoicemailDetails key={voicemailId} pbxId={pbxId} voicemailId={voicemailId} />
        ) : (
          <NoSelection icon={Voicemail} message={t('voicemail.emptyDetailViewMessage')} />
        )
      }
    />
  )
}
