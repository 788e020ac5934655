import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { isNotFoundError } from '@/core/cache/failures'
import { createPollingIntervalWhile } from '@/core/cache/query-client'
import { useUserSession } from '@/core/session/use-user-session'
import { useFocusDetailsOnOpen } from '@/ui/list/open-record'
import { ErrorState } from '@/ui/placeholder/error-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { callQuery } from '../call-query'
import { useOwnCallChangeListener } from '../calls/own-calls'
import { useNewPlayback } from '../transcript/playback'
import { CallContent } from './call-content'
import styles from './call-details.module.css'
import { CallDetailsHeader } from './details-header'
import { canHaveTranscript, isCallUpdatePending, PENDING_POLL_INTERVAL_MS } from './transcription'

interface CallDetailsProps {
  pbxId: number
  callId: number
  /** The start position of the recording, in milliseconds. */
  requestedTimestamp: number | undefined
  isModal: boolean
  onClose: () => void
  onExpand: () => void
}

export function CallDetails({ pbxId, callId, requestedTimestamp, ...headerProps }: CallDetailsProps) {
  const { t } = useTranslation()
  const hasAnalytics = useUserSession(session => session.callAnalyticsEnabled)
  const { player, playback } = useNewPlayback()
  const call = useQuery({
    ...callQuery(pbxId, callId),
    // Refetches a call whenever it is opened, since it may have been in progress the last time.
    staleTime: 0,
    refetchInterval: createPollingIntervalWhile(isCallUpdatePending, PENDING_POLL_INTERVAL_MS),
  })
  useOwnCallChangeListener(() => {
    if (!call.data?.ended_at) void call.refetch({ cancelRefetch: false })
  })
  return (
    <div {...useFocusDetailsOnOpen(callId).attributes} className={styles.details}>
      <CallDetailsHeader
        {...headerProps}
        call={isNotFoundError(call.error) ? undefined : call.data}
        getPosition={playback.getPosition}
        fetchRecordingUrl={async () => (await call.refetch()).data?.recording_url}
      />
      <QueryContent query={call} notFound={<ErrorState title={t('calls.detail.notFound')} />}>
        {found => (
          <CallContent
            recording={{
              ...player,
              call: found,
              ...(requestedTimestamp !== undefined && { requestedTimestamp }),
              onLoadError: () => void call.refetch(),
            }}
            playback={playback}
            hasTabs={hasAnalytics === true && canHaveTranscript(found)}
          />
        )}
      </QueryContent>
    </div>
  )
}
