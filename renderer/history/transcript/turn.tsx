import { Pause, Play } from 'lucide-react'
import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import { formatDuration } from '@/core/formats/durations'
import type { TranscriptTurn } from '@/core/service/call-transcripts'
import { type Playback, usePlaybackSlice } from './playback'
import styles from './turn.module.css'
import { countTokensUntilPosition, isPositionInTurn, isWordToken } from './turns'

interface TurnProps {
  turn: TranscriptTurn
  /** The index of the turn in the transcript. */
  index: number
  /** Whether the player is at this turn, also while it is paused or in the silence after the turn. */
  isHighlighted: boolean
  /** Whether the turn is being played right now. */
  isPlaying: boolean
  /** Whether the Tab key reaches this turn. */
  isTabStop: boolean
  onFocus: (index: number) => void
  playback: Playback
}

export const TranscriptTurnView = memo(function Turn({
  turn,
  index,
  isHighlighted,
  isPlaying,
  isTabStop,
  onFocus,
  playback,
}: TurnProps) {
  const { t } = useTranslation()
  const { BeginOffsetMillis } = turn
  const speaker = t(`callAnalytics.transcript.${turn.ParticipantRole === 'AGENT' ? 'office' : 'patient'}`)
  const time = formatDuration(BeginOffsetMillis / 1000)
  const label = isPlaying ? 'callAnalytics.transcript.pauseFrom' : 'callAnalytics.transcript.playFrom'
  const Icon = isPlaying ? Pause : Play

  /** Pauses the turn, or plays it: from the current position if that is in this turn, or else from its beginning. */
  const togglePlayback = () => {
    if (isPlaying) playback.pause()
    else playback.play(isPositionInTurn(turn, playback.getPosition()) ? undefined : BeginOffsetMillis)
  }
  return (
    <li className={styles.turn} data-turn data-spoken={isHighlighted || undefined}>
      <button
        type="button"
        className={styles.button}
        aria-label={t(label, { time, speaker })}
        tabIndex={isTabStop ? 0 : -1}
        onFocus={() => onFocus(index)}
        onClick={togglePlayback}
      >
        <span className={styles.time}>{time}</span> <Icon className={styles.icon} size={14} aria-hidden />
        <span>{speaker}</span>
      </button>
      <p className={styles.text}>
        {isHighlighted ? <SpokenWords turn={turn} playback={playback} /> : turn.Content}
      </p>
    </li>
  )
})

function SpokenWords({ turn: { Items }, playback }: Pick<TurnProps, 'turn' | 'playback'>) {
  const count = usePlaybackSlice(playback, ({ position }) => countTokensUntilPosition(Items, position))
  // Only the colors change. A change of the text would cause a layout of the whole list several times a second.
  return Items.map((item, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a transcript never changes
    <span key={index} data-said={index < count || undefined}>
      {isWordToken(item) ? ` ${item.Content}` : item.Content}
    </span>
  ))
}
