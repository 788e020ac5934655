import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { useSearchParams } from 'react-router'
import { FaxAnalyticsEvent } from '@/core/analytics/fax-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import type { FaxRecord } from '@/core/service/faxes'
import { DetailHeader } from '@/ui/list-page/detail-header'
import { DetailTitle } from '@/ui/list-page/detail-title'
import { PdfViewer } from '@/ui/pdf/pdf-viewer'
import { Loaded } from '@/ui/placeholder/loaded'
import { CenteredMessage } from '@/ui/text/centered-message'
import { faxQuery, useMarkFax } from '../fax-queries'
import { describeFaxMoment, getFaxNumber } from '../fax-words'
import { FaxActions } from './fax-actions'
import styles from './fax-details.module.css'

interface FaxDetailsProps {
  pbxId: number
  faxId: number
}

/** One fax; another one is another component, so that nothing of this stays. */
export function FaxDetails({ pbxId, faxId }: FaxDetailsProps) {
  const { t } = useTranslation()
  const fax = useQuery(faxQuery(pbxId, faxId))
  useReadByOpening(pbxId, faxId, fax.data)
  return (
    <Loaded query={fax} gone={<CenteredMessage message={t('faxPage.emptyStateMessage')} />}>
      {found => (
        <>
          <DetailHeader actions={<FaxActions pbxId={pbxId} fax={found} />}>
            <DetailTitle title={getFaxNumber(found)}>
              {describeFaxMoment(found)} <strong>{found.extension.name}</strong>
            </DetailTitle>
          </DetailHeader>
          <Document fax={found} />
        </>
      )}
    </Loaded>
  )
}

/** Once for each opening: whoever marks the fax as unread while it is open means it. */
function useReadByOpening(pbxId: number, faxId: number, fax: FaxRecord | undefined): void {
  const { mutate } = useMarkFax(pbxId, { isSilent: true })
  const isKnown = fax !== undefined
  const markRead = useEffectEvent(() => {
    if (fax?.read_at === null) mutate({ faxId, isRead: true })
  })
  useEffect(() => {
    if (isKnown) markRead()
  }, [isKnown])
  useEffect(() => {
    telemetry.track(AnalyticsNamespace.FAXING, FaxAnalyticsEvent.Selected, { id: faxId })
  }, [faxId])
}

/** The page that is read stands in the address. */
function Document({ fax }: { fax: FaxRecord }) {
  const [parameters, setParameters] = useSearchParams()
  const turnTo = (page: number) =>
    setParameters(
      current => {
        current.set('page', String(page))
        return current
      },
      { replace: true },
    )
  return (
    <div className={styles.document}>
      <PdfViewer
        file={fax.file_url}
        filename={fax.file_name}
        pageNumber={Number(parameters.get('page')) || 1}
        onPageChange={turnTo}
      />
    </div>
  )
}
