import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { QueryContent } from '@/ui/placeholder/query-content'
import { CenteredMessage } from '@/ui/text/centered-message'
import { callTranscriptQuery } from '../../transcript/transcript-query'
import { Sentiment } from './sentiment'
import { getSummaryAndSentiment } from './summary-and-sentiment'
import { TranscriptSummarySection } from './transcript-summary'

interface TranscriptHoverPreviewProps {
  pbxId: number
  callId: number
}

/** Shows the summary and the sentiment of a transcribed call in a preview beside its row. */
export function TranscriptHoverPreview({ pbxId, callId }: TranscriptHoverPreviewProps) {
  const { t } = useTranslation()
  const transcript = useQuery(callTranscriptQuery(pbxId, callId))
  return (
    <QueryContent
      query={transcript}
      notFound={<CenteredMessage message={t('callDetails.transcriptNotAvailable')} />}
    >
      {report => {
        const { summary, sentiment } = getSummaryAndSentiment(report)
        return (
          <>
            <TranscriptSummarySection summary={summary} />
            {sentiment && <Sentiment {...sentiment} />}
          </>
        )
      }}
    </QueryContent>
  )
}
