import { Frown, Meh, Smile } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { DetailSection } from '@/ui/card/detail-section'
import styles from './overview.module.css'

interface SentimentProps {
  /** Both scores range from -5 to 5. */
  patient: number
  office: number
}

export function Sentiment({ patient, office }: SentimentProps) {
  const { t } = useTranslation()
  return (
    <DetailSection title={t('callDetails.sentiment.title')}>
      <dl className={styles.tiles}>
        <Mood name={t('callDetails.sentiment.patient')} score={patient} />
        <Mood name={t('callDetails.sentiment.office')} score={office} />
      </dl>
    </DetailSection>
  )
}

const ICONS = { positive: Smile, negative: Frown, neutral: Meh }

function Mood({ name, score }: { name: string; score: number }) {
  const { t } = useTranslation()
  const mood = score >= 1 ? 'positive' : score <= -1 ? 'negative' : 'neutral'
  const Icon = ICONS[mood]
  return (
    <div className={styles.tile}>
      <dt>{name}</dt>
      <dd className={styles.mood} data-mood={mood}>
        <Icon size={18} aria-hidden />
        {t(`callDetails.sentiment.${mood}`)}
      </dd>
    </div>
  )
}
