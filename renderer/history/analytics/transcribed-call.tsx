import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { CallAnalyticsEvent } from '@/core/analytics/call-analytics-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { usePbxLineExtensions } from '@/core/records/extensions'
import type { CallRecord } from '@/core/service/calls'
import { DetailTitle } from '@/ui/list/detail-title'
import { QueryContent } from '@/ui/placeholder/query-content'
import { CenteredMessage } from '@/ui/text/centered-message'
import { Recording } from '../call-details/recording'
import { callQuery } from '../call-query'
import { TranscriptStatisticsSidebar } from '../statistics/statistics-column'
import { useNewPlayback } from '../transcript/playback'
import { callTranscriptQuery } from '../transcript/transcript-query'
import { TranscriptView } from '../transcript/transcript-view'
import styles from './transcribed-call.module.css'
import { getTranscribedCallPartyTexts } from './transcribed-calls'

interface TranscribedCallDetailsProps {
  pbxId: number
  callId: number
}

/** Shows the recording of a call above its transcript and figures, any of which may be missing. */
export function TranscribedCallDetails({ pbxId, callId }: TranscribedCallDetailsProps) {
  const { t } = useTranslation()
  const call = useQuery(callQuery(pbxId, callId))
  const transcript = useQuery(callTranscriptQuery(pbxId, callId))
  const { player, playback } = useNewPlayback()
  useEffect(
    () => telemetry.track(AnalyticsNamespace.CALL_ANALYTICS, CallAnalyticsEvent.TranscriptionSelected),
    [],
  )
  const emptyMessage = <CenteredMessage message={t('callAnalytics.empty.noTranscriptRecord')} />
  return (
    <QueryContent query={call} notFound={emptyMessage}>
      {found => (
        <div className={styles.call}>
          <CallTitle call={found} />
          <Recording
            {...player}
            call={found}
            transcript={transcript.data}
            showInlineInfoButton
            onLoadError={() => void call.refetch()}
          />
          <QueryContent query={transcript} notFound={emptyMessage}>
            {report => (
              <div className={styles.content}>
                <div className={styles.transcript}>
                  <TranscriptView turns={report.Transcript} playback={playback} />
                </div>
                {/** biome-ignore lint/a11y/noNoninteractiveTabindex: makes the area scrollable with the keyboard */}
                <div className={styles.statistics} tabIndex={0}>
                  <TranscriptStatisticsSidebar report={report} />
                </div>
              </div>
            )}
          </QueryContent>
        </div>
      )}
    </QueryContent>
  )
}

/** Announces the open call to screen readers. Sighted users see it in the selected row. */
function CallTitle({ call }: { call: CallRecord }) {
  const lines = usePbxLineExtensions({ pbxId: call.pbx.id }).data?.results ?? []
  const { title, direction, colleague } = getTranscribedCallPartyTexts(call, lines)
  return (
    <div className="visually-hidden">
      <DetailTitle title={title}>
        {direction} {colleague}
      </DetailTitle>
    </div>
  )
}
