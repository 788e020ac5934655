import { useQuery } from '@tanstack/react-query'
import { Printer } from 'lucide-react'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useSearchParams } from 'react-router'
import { FaxAnalyticsEvent } from '@/core/analytics/fax-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { isNotFoundError, readErrorStatus } from '@/core/cache/failures'
import { FaxStatus } from '@/core/formats/call-records'
import { useCurrentDateAndZone } from '@/core/page/today'
import { useMarkReadOnOpen } from '@/inbox/mark-read-on-open'
import { DetailHeader } from '@/ui/list/detail-header'
import { DetailTitle } from '@/ui/list/detail-title'
import { NoSelection } from '@/ui/list/no-selection'
import { PdfViewer } from '@/ui/pdf/pdf-viewer'
import { ErrorState } from '@/ui/placeholder/error-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { CenteredMessage } from '@/ui/text/centered-message'
import { faxQuery, invalidateFaxListsAndCounts, useSetFaxRead } from '../fax-queries'
import { formatFaxStatusBeforeMachineName, getFaxNumberOrPlaceholder } from '../format-fax'
import { FaxActions } from './fax-actions'
import styles from './fax-details.module.css'

const FORBIDDEN = 403

interface FaxDetailsProps {
  pbxId: number
  faxId: number
}

/** Shows one fax. The component's `key` must be the fax's id, so that no state remains from another fax. */
export function FaxDetails({ pbxId, faxId }: FaxDetailsProps) {
  const { t } = useTranslation()
  // Refetches a fax whenever it is opened, since a colleague may have marked, moved or deleted it.
  const fax = useQuery({ ...faxQuery(pbxId, faxId), staleTime: 0 })
  const { mutate: mark } = useSetFaxRead(pbxId, faxId, { isSilent: true })
  useMarkReadOnOpen(fax, () => mark(true))
  useEffect(() => {
    telemetry.track(AnalyticsNamespace.FAXING, FaxAnalyticsEvent.Selected, { id: faxId })
  }, [faxId])

  // The time in the title changes when the computer gets another time zone.
  useCurrentDateAndZone()
  const isForbidden = readErrorStatus(fax.error) === FORBIDDEN
  const isUnavailable = isForbidden || isNotFoundError(fax.error)
  useEffect(() => {
    if (isUnavailable) invalidateFaxListsAndCounts(pbxId)
  }, [isUnavailable, pbxId])

  // The error is shown even if the fax is cached. It may have been moved to a machine that the user has no access to.
  if (isForbidden) {
    return (
      <ErrorState title={t('faxPage.noPermission')} description={t('resourceFailedToLoad.contactAdmin')} />
    )
  }
  return (
    <QueryContent
      query={fax}
      notFound={<NoSelection icon={Printer} message={t('faxPage.emptyStateMessage')} />}
    >
      {loadedFax => (
        <>
          <DetailHeader actions={<FaxActions pbxId={pbxId} fax={loadedFax} />}>
            <DetailTitle title={getFaxNumberOrPlaceholder(loadedFax)}>
              {formatFaxStatusBeforeMachineName(loadedFax)} <strong>{loadedFax.extension?.name}</strong>
            </DetailTitle>
          </DetailHeader>
          {loadedFax.file_url ? (
            <Document fileUrl={loadedFax.file_url} fileName={loadedFax.file_name} />
          ) : (
            <CenteredMessage
              message={t(
                loadedFax.status === FaxStatus.Pending ? 'fax.tooltip.pending' : 'pdfViewer.loadError',
              )}
            />
          )}
        </>
      )}
    </QueryContent>
  )
}

/** The number of the visible page is stored in the URL. */
function Document({ fileUrl, fileName }: { fileUrl: string; fileName: string }) {
  const [parameters, setParameters] = useSearchParams()
  const pageNumber = Number(parameters.get('page')) || 1
  const changePage = (page: number) => {
    // The viewer also reports the page that it opened with. Updating the URL then would cancel a navigation
    // elsewhere.
    if (page === pageNumber) return
    setParameters(
      current => {
        current.set('page', String(page))
        return current
      },
      { replace: true },
    )
  }
  return (
    <div className={styles.document}>
      <PdfViewer file={fileUrl} filename={fileName} pageNumber={pageNumber} onPageChange={changePage} />
    </div>
  )
}
