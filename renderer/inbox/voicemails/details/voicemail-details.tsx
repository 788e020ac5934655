import { useQuery } from '@tanstack/react-query'
import { Voicemail } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { VoicemailAnalyticsEvent } from '@/core/analytics/voicemail-events'
import { readErrorStatus } from '@/core/cache/failures'
import { getRefetchIntervalIfFailed } from '@/core/cache/query-client'
import { voicemailQuery } from '@/core/records/voicemails'
import { useMarkReadOnOpen } from '@/inbox/mark-read-on-open'
import { DetailHeader } from '@/ui/list/detail-header'
import { DetailTitle } from '@/ui/list/detail-title'
import { ErrorState } from '@/ui/placeholder/error-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { formatCallerNumber, getCallerName } from '../format-caller'
import { voicemailBoxesQuery } from '../voicemail-boxes'
import { invalidateVoicemailListsAndCounts, useSetVoicemailRead } from '../voicemail-queries'
import { VoicemailActions } from './voicemail-actions'
import { VoicemailPlayer } from './voicemail-player'

const FORBIDDEN = 403
const NOT_FOUND = 404
const DELETED = 410

interface VoicemailDetailsProps {
  pbxId: number
  voicemailId: number
}

/** Shows one voicemail. The component's `key` must be the voicemail's id, so that no state remains from another one. */
export function VoicemailDetails({ pbxId, voicemailId }: VoicemailDetailsProps) {
  const { t } = useTranslation()
  // Refetches a voicemail whenever it is opened, since a colleague may have marked, moved or deleted it. Until a
  // request succeeds, the data of the list is shown and the voicemail isn't marked as read.
  const query = useQuery({
    ...voicemailQuery(pbxId, voicemailId),
    staleTime: 0,
    refetchInterval: getRefetchIntervalIfFailed,
  })
  const { data: boxes } = useQuery(voicemailBoxesQuery(pbxId))
  const position = useRef<number>(undefined)
  const { mutate: mark } = useSetVoicemailRead(pbxId, voicemailId)
  useMarkReadOnOpen(query, () => mark(true))
  useEffect(() => {
    telemetry.track(AnalyticsNamespace.VOICEMAIL, VoicemailAnalyticsEvent.VoicemailSelected, {
      id: voicemailId,
    })
  }, [voicemailId])

  const status = readErrorStatus(query.error)
  const isUnavailable = status === FORBIDDEN || status === NOT_FOUND || status === DELETED
  useEffect(() => {
    if (isUnavailable) invalidateVoicemailListsAndCounts(pbxId)
  }, [isUnavailable, pbxId])

  // The error is shown even if the list has cached the voicemail.
  switch (status) {
    case FORBIDDEN:
      return (
        <ErrorState
          icon={<Voicemail />}
          title={t('resourceFailedToLoad.permission')}
          description={t('resourceFailedToLoad.contactAdmin')}
        />
      )
    case NOT_FOUND:
      return <ErrorState icon={<Voicemail />} title={t('resourceFailedToLoad.unavailable')} />
    case DELETED:
      return <ErrorState icon={<Voicemail />} title={t('resourceFailedToLoad.deleted')} />
  }
  return (
    <QueryContent query={query} errorTitle={t('resourceFailedToLoad.unavailable')}>
      {voicemail => (
        <>
          <DetailHeader
            actions={<VoicemailActions {...{ pbxId, voicemail }} getPosition={() => position.current} />}
          >
            <DetailTitle title={getCallerName(voicemail)}>
              {t('voicemail.detailView.headerSubheadingText')}{' '}
              <strong>{formatCallerNumber(voicemail)}</strong>{' '}
              {t('voicemail.detailView.headerSubheadingToText')}{' '}
              <strong>{boxes?.get(voicemail.extension_id)?.name}</strong>
            </DetailTitle>
          </DetailHeader>
          <VoicemailPlayer
            voicemail={voicemail}
            onPositionChange={next => {
              position.current = next
            }}
            onLoadError={() => void query.refetch()}
          />
        </>
      )}
    </QueryContent>
  )
}
