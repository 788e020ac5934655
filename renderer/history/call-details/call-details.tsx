import { useQuery } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { isGone } from '@/core/cache/failures'
import { pollEvery } from '@/core/cache/query-client'
import { useUserSession } from '@/core/session/use-user-state'
import { ErrorState } from '@/ui/placeholder/error-state'
import { Loaded } from '@/ui/placeholder/loaded'
import { callQuery } from '../call-query'
import { usePlayback } from '../transcript/playback'
import styles from './call-details.module.css'
import { DetailsHeader } from './details-header'
import { Overview } from './overview/overview'
import { Recording } from './recording'
import { canHaveTranscript, isUnfinished } from './transcription'
import { WrittenCall } from './written-call'

const LOOK_EVERY_MS = 15_000

interface CallDetailsProps {
  pbxId: number
  callId: number
  /** Where the recording is to start, in milliseconds. */
  requestedTimestamp: number | undefined
  isModal: boolean
  onClose: () => void
  onExpand: () => void
}

export function CallDetails({ pbxId, callId, requestedTimestamp, ...frame }: CallDetailsProps) {
  const { t } = useTranslation()
  const hasAnalytics = useUserSession(session => session.callAnalyticsEnabled)
  const { player, playback } = usePlayback()
  const call = useQuery({
    ...callQuery(pbxId, callId),
    refetchInterval: query => {
      const { data } = query.state
      return data && !isUnfinished(data) ? false : pollEvery(LOOK_EVERY_MS)(query)
    },
  })
  // The way here from the list is long by keyboard.
  const details = useRef<HTMLDivElement>(null)
  useEffect(() => details.current?.focus({ preventScroll: true }), [])
  return (
    <div ref={details} tabIndex={-1} className={styles.details}>
      <DetailsHeader
        {...frame}
        call={isGone(call.error) ? undefined : call.data}
        getPosition={playback.getPosition}
        findRecording={async () => (await call.refetch()).data?.recording_url}
      />
      <Loaded query={call} gone={<ErrorState title={t('calls.detail.notFound')} />}>
        {found => {
          const recording = {
            ...player,
            call: found,
            ...(requestedTimestamp !== undefined && { requestedTimestamp }),
            onLoadError: () => void call.refetch(),
          }
          return hasAnalytics && canHaveTranscript(found) ? (
            <WrittenCall recording={recording} playback={playback} />
          ) : (
            <>
              <Recording {...recording} />
              {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it */}
              <div className={styles.overview} tabIndex={0}>
                <Overview call={found} />
              </div>
            </>
          )
        }}
      </Loaded>
    </div>
  )
}
