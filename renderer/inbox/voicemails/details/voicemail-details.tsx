import { type UseQueryResult, useQuery } from '@tanstack/react-query'
import { Voicemail } from 'lucide-react'
import { useEffect, useEffectEvent, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { VoicemailAnalyticsEvent } from '@/core/analytics/voicemail-events'
import { readStatus } from '@/core/cache/failures'
import { formatNationalPhoneNumber } from '@/core/formats/phone-numbers'
import { voicemailQuery } from '@/core/records/voicemails'
import type { VoicemailRecord } from '@/core/service/voicemails'
import { DetailHeader } from '@/ui/list-page/detail-header'
import { DetailTitle } from '@/ui/list-page/detail-title'
import { ErrorState } from '@/ui/placeholder/error-state'
import { Loaded } from '@/ui/placeholder/loaded'
import { voicemailBoxesQuery } from '../voicemail-boxes'
import { useMarkVoicemail } from '../voicemail-queries'
import { getCallerName } from '../voicemail-words'
import { VoicemailActions } from './voicemail-actions'
import { VoicemailPlayer } from './voicemail-player'

const FORBIDDEN = 403
const NOT_FOUND = 404
const DELETED = 410

interface VoicemailDetailsProps {
  pbxId: number
  voicemailId: number
}

/** One voicemail; another one is another component, so that nothing of this goes on. */
export function VoicemailDetails({ pbxId, voicemailId }: VoicemailDetailsProps) {
  const { t } = useTranslation()
  const query = useQuery(voicemailQuery(pbxId, voicemailId))
  const { data: boxes } = useQuery(voicemailBoxesQuery(pbxId))
  const position = useRef<number>(undefined)
  useReadByOpening(pbxId, query)
  useEffect(() => {
    telemetry.track(AnalyticsNamespace.VOICEMAIL, VoicemailAnalyticsEvent.VoicemailSelected, {
      id: voicemailId,
    })
  }, [voicemailId])

  // Also of one that the list still shows.
  switch (readStatus(query.error)) {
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
    <Loaded query={query} errorTitle={t('resourceFailedToLoad.unavailable')}>
      {voicemail => (
        <>
          <DetailHeader
            actions={<VoicemailActions {...{ pbxId, voicemail }} getPosition={() => position.current} />}
          >
            <DetailTitle title={getCallerName(voicemail)}>
              {t('voicemail.detailView.headerSubheadingText')}{' '}
              <strong>{formatNationalPhoneNumber(voicemail.caller_id_number)}</strong>{' '}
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
    </Loaded>
  )
}

/** Once for each opening: whoever marks the voicemail as unread while it is open means it. */
function useReadByOpening(
  pbxId: number,
  { data, isFetching, isError }: UseQueryResult<VoicemailRecord>,
): void {
  const { mutate } = useMarkVoicemail(pbxId)
  // An answer that is under way would show it as unread again.
  const isOpened = data !== undefined && !isFetching && !isError
  const isMarked = useRef(false)
  const markRead = useEffectEvent(() => {
    if (isMarked.current) return
    isMarked.current = true
    if (data?.read_at === null) mutate({ id: data.id, isRead: true })
  })
  useEffect(() => {
    if (isOpened) markRead()
  }, [isOpened])
}
