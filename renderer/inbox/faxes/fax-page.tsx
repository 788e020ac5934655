import { Printer } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { useUserSession } from '@/core/session/use-user-session'
import { useToggleListPanelBySelection } from '@/ui/list/list-panel'
import { NoSelection } from '@/ui/list/no-selection'
import { ResponsivePage } from '@/ui/list/responsive-page'
import { FaxDetails } from './details/fax-details'
import { FaxList } from './list/fax-list'

/** Lists the faxes of the PBX beside the fax whose id is in the URL. */
export function FaxPage() {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  const faxId = Number(useParams().faxId) || undefined
  useToggleListPanelBySelection(faxId)
  if (pbxId === undefined) return null
  return (
    <ResponsivePage
      openRecordId={faxId}
      listPanel={<FaxList pbxId={pbxId} selectedId={faxId} />}
      detailPanel={
        faxId ? (
          <FaxDetails key={faxId} pbxId={pbxId} faxId={faxId} />
        ) : (
          <NoSelection icon={Printer} message={t('faxPage.emptyStateMessage')} />
        )
      }
    />
  )
}
