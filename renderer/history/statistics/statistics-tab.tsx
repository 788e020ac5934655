import { useQuery } from '@tanstack/react-query'
import { Info } from 'lucide-react'
import { type ReactNode, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { formatDuration } from '@/core/formats/durations'
import type { CallTranscriptReport } from '@/core/service/call-transcripts'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { QueryContent } from '@/ui/placeholder/query-content'
import { CenteredMessage } from '@/ui/text/centered-message'
import { callTranscriptQuery } from '../transcript/transcript-query'
import { SpeakerSentimentChart } from './speaker-sentiment-chart'
import styles from './statistics-tab.module.css'
import { getTranscriptStatistics, toPercent } from './transcript-statistics'

const LONG_HOLD_PERCENT = 50

interface StatisticsTabProps {
  pbxId: number
  callId: number
}

/** Shows the figures of a call in a tab of its details. */
export function TranscriptStatisticsTabPanel({ pbxId, callId }: StatisticsTabProps) {
  const { t } = useTranslation()
  const transcript = useQuery(callTranscriptQuery(pbxId, callId))
  return (
    <QueryContent
      query={transcript}
      notFound={<CenteredMessage message={t('callDetails.statisticsNotAvailable')} />}
    >
      {report => <TranscriptStatisticsTabContent report={report} />}
    </QueryContent>
  )
}

export function TranscriptStatisticsTabContent({ report }: { report: CallTranscriptReport }) {
  const { t } = useTranslation()
  const statistics = useMemo(() => getTranscriptStatistics(report), [report])
  const { interruptions, holdShare, talkingShare, listeningShare } = statistics
  const isLongHold = holdShare * 100 >= LONG_HOLD_PERCENT
  return (
    <div className={styles.tab}>
      <Section name="sentimentByQuarter">
        <SpeakerSentimentChart quarters={statistics.quarters} />
        <p className={styles.legend}>
          <span data-speaker="patient">{t('callDetails.sections.sentimentByQuarter.patient')}</span>
          <span data-speaker="office">{t('callDetails.sections.sentimentByQuarter.office')}</span>
        </p>
      </Section>
      <Section name="holdAndPauseTime">
        <p className={styles.value} data-red={isLongHold || undefined}>
          {formatDuration(statistics.holdSeconds)}
        </p>
        <p>
          {t('callDetails.sections.holdAndPauseTime.percentageOfCall', { percentage: toPercent(holdShare) })}
        </p>
      </Section>
      <Section name="officeTalkTime">
        <div className={styles.talkTime}>
          <dl className={styles.rows}>
            <Row name={t('callDetails.sections.officeTalkTime.talking')}>
              {formatDuration(statistics.officeSeconds)} ({toPercent(talkingShare)}%)
            </Row>
            <Row name={t('callDetails.sections.officeTalkTime.listening')}>
              {formatDuration(statistics.patientSeconds)} ({toPercent(listeningShare)}%)
            </Row>
          </dl>
          <Pie share={talkingShare} />
        </div>
      </Section>
      <Section name="officeTalkSpeed">
        <p className={styles.value}>{statistics.wordsPerMinute}</p>
        <p>{t('callDetails.sections.officeTalkSpeed.wordsPerMinute')}</p>
      </Section>
      <Section name="interruptions">
        <dl className={styles.rows}>
          <Row name={t('callDetails.sections.interruptions.total')} isTotal>
            {interruptions.total}
          </Row>
          <Row name={t('callDetails.sections.interruptions.patient')}>{interruptions.patient}</Row>
          <Row name={t('callDetails.sections.interruptions.office')}>{interruptions.office}</Row>
        </dl>
      </Section>
    </div>
  )
}

interface SectionProps {
  name: 'sentimentByQuarter' | 'holdAndPauseTime' | 'officeTalkTime' | 'officeTalkSpeed' | 'interruptions'
  children: ReactNode
}

function Section({ name, children }: SectionProps) {
  const { t } = useTranslation()
  return (
    <section className={styles.section} data-name={name}>
      <h3>
        {t(`callDetails.sections.${name}.title`)}
        <IconButton
          size="xs"
          variant={IconButtonVariant.Default_100}
          actionIcon={Info}
          tooltipText={t(`callDetails.sections.${name}.tooltip`)}
        />
      </h3>
      {children}
    </section>
  )
}

function Row({ name, isTotal, children }: { name: string; isTotal?: boolean; children: ReactNode }) {
  return (
    <div data-total={isTotal || undefined}>
      <dt>{name}</dt>
      <dd>{children}</dd>
    </div>
  )
}

/** Shows how much of the conversation the office spoke. Screen readers read the text beside it. */
function Pie({ share }: { share: number }) {
  return (
    <svg className={styles.pie} viewBox="0 0 32 32" aria-hidden>
      <circle cx="16" cy="16" r="8" />
      <circle cx="16" cy="16" r="8" pathLength="100" strokeDasharray={`${share * 100} 100`} />
    </svg>
  )
}
