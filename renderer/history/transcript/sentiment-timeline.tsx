import { useTranslation } from 'react-i18next'
import type { CallTranscriptReport, TranscriptSpeaker } from '@/core/service/call-transcripts'
import styles from './sentiment-timeline.module.css'

interface SentimentTimelineProps {
  report: CallTranscriptReport
  speaker: TranscriptSpeaker
}

/** Shows when one speaker spoke, and with which sentiment. */
export function SentimentTimeline({ report, speaker }: SentimentTimelineProps) {
  const { t } = useTranslation()
  const total = report.ConversationCharacteristics.TotalConversationDurationMillis
  const toPercent = (milliseconds: number) => `${(100 * milliseconds) / (total || 1)}%`
  const turns = report.Transcript.filter(({ ParticipantRole }) => ParticipantRole === speaker)
  return (
    <div className={styles.timeline}>
      <span>
        {t(`callDetails.sections.sentimentByQuarter.${speaker === 'AGENT' ? 'office' : 'patient'}`)}
      </span>
      <div className={styles.line} aria-hidden>
        {turns.map(({ BeginOffsetMillis, EndOffsetMillis, Sentiment }) => {
          const mood = toMood(Sentiment)
          return (
            <span
              key={BeginOffsetMillis}
              title={t(`callFilters.sentiment.${mood}`)}
              data-mood={mood}
              style={{
                left: toPercent(BeginOffsetMillis),
                width: toPercent(EndOffsetMillis - BeginOffsetMillis),
              }}
            />
          )
        })}
      </div>
    </div>
  )
}

function toMood(sentiment: string): 'positive' | 'negative' | 'neutral' {
  if (sentiment === 'POSITIVE') return 'positive'
  return sentiment === 'NEGATIVE' ? 'negative' : 'neutral'
}
