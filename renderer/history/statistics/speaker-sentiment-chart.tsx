import { Frown, Meh, Smile } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import styles from './speaker-sentiment-chart.module.css'
import type { CallQuarterSentiment } from './transcript-statistics'

const SPEAKERS = ['patient', 'office'] as const
const SCORES = [5, 2.5, 0, -2.5, -5]
const MOODS = [
  { score: 5, icon: Smile },
  { score: 0, icon: Meh },
  { score: -5, icon: Frown },
]
const GOOD_SCORE = 2

interface SpeakerSentimentChartProps {
  quarters: readonly CallQuarterSentiment[]
  /** Labels the lines with numbers instead of faces. */
  hasScores?: boolean
}

/** Shows the sentiment of both speakers in each quarter of the call. */
export function SpeakerSentimentChart({ quarters, hasScores = false }: SpeakerSentimentChartProps) {
  const { t } = useTranslation()
  const label = SPEAKERS.map(speaker => {
    const scores = quarters.map(quarter => quarter[speaker]).join(', ')
    return `${t(`callDetails.sections.sentimentByQuarter.${speaker}`)}: ${scores}`
  }).join('; ')
  const gridLines = (hasScores ? SCORES : MOODS.map(({ score }) => score)).map(toY)
  return (
    <div className={styles.chart} data-variant={hasScores ? 'scores' : 'moods'}>
      <div className={styles.scale} aria-hidden>
        {hasScores
          ? SCORES.map(score => <span key={score}>{score}</span>)
          : MOODS.map(({ score, icon: Icon }) => <Icon key={score} size={18} />)}
      </div>
      <svg role="img" aria-label={label}>
        {gridLines.map(y => (
          <line key={y} className={styles.grid} x1="0" x2="100%" y1={y} y2={y} />
        ))}
        {SPEAKERS.map(speaker => (
          <g key={speaker} data-speaker={speaker}>
            {quarters.slice(1).map((quarter, index) => (
              <line
                key={toX(index, quarters)}
                x1={toX(index, quarters)}
                y1={toY(quarters[index]?.[speaker] ?? 0)}
                x2={toX(index + 1, quarters)}
                y2={toY(quarter[speaker])}
              />
            ))}
            {quarters.map((quarter, index) => (
              <circle
                key={toX(index, quarters)}
                cx={toX(index, quarters)}
                cy={toY(quarter[speaker])}
                data-mood={toMood(quarter[speaker])}
              />
            ))}
          </g>
        ))}
      </svg>
    </div>
  )
}

/** Leaves room for the dots at both ends. */
function toX(quarter: number, { length }: readonly CallQuarterSentiment[]): string {
  return `${5 + (90 * quarter) / (length - 1)}%`
}

function toY(score: number): string {
  return `${50 - 9 * score}%`
}

function toMood(score: number): 'good' | 'bad' | 'neutral' {
  if (score < 0) return 'bad'
  return score > GOOD_SCORE ? 'good' : 'neutral'
}
