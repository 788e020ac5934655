import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { QueryContent } from '@/ui/placeholder/query-content'
import { CenteredMessage } from '@/ui/text/centered-message'
import type { Playback } from './playback'
import { callTranscriptQuery } from './transcript-query'
import { TranscriptView } from './transcript-view'

interface TranscriptTabProps {
  pbxId: number
  callId: number
  /** Returned by `useNewPlayback` with the props of the player that plays the recording. */
  playback: Playback
}

/** Shows the transcript of a call in a tab of its details. */
export function TranscriptTabPanel({ pbxId, callId, playback }: TranscriptTabProps) {
  const { t } = useTranslation()
  const transcript = useQuery(callTranscriptQuery(pbxId, callId))
  const emptyMessage = <CenteredMessage message={t('callDetails.transcriptNotAvailable')} />
  return (
    <QueryContent query={transcript} notFound={emptyMessage}>
      {({ Transcript: turns }) =>
        turns.length > 0 ? <TranscriptView turns={turns} playback={playback} /> : emptyMessage
      }
    </QueryContent>
  )
}
