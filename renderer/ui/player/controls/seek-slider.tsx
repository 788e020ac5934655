import { type CSSProperties, useLayoutEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { formatDuration } from '@/core/formats/durations'
import { getMediaDurationMs, getPlaybackPositionMs, seek, useMediaElementValue } from './media'
import styles from './seek-slider.module.css'

const STEP_MS = 1000
const UNKNOWN_DURATION_MS = 100

interface SeekSliderProps {
  media: HTMLMediaElement
  /** Extends the thumb with a vertical line over the chart below the player. */
  hasPlayhead: boolean
}

/** Shows the position of the playback, and lets the user change it. */
export function SeekSlider({ media, hasPlayhead }: SeekSliderProps) {
  const { t } = useTranslation()
  const position = useMediaElementValue(media, getPlaybackPositionMs) ?? 0
  const duration = useMediaElementValue(media, getMediaDurationMs) ?? 0
  const shownPosition = formatDuration(position / 1000)
  const shownDuration = formatDuration(duration / 1000)
  const input = useRef<HTMLInputElement>(null)
  const step = Math.floor(position / STEP_MS) * STEP_MS
  // With the `value` prop, React would reset the slider after each key, before the media element reports its position.
  useLayoutEffect(() => {
    if (input.current) input.current.value = String(step)
  }, [step])
  const played = duration > 0 ? Math.min(position / duration, 1) : 0
  return (
    <div className={styles.block}>
      <div className={styles.times}>
        <span>{shownPosition}</span>
        <span>{shownDuration}</span>
      </div>
      <div className={styles.slider} style={{ '--played': played } as CSSProperties}>
        <div className={styles.track}>
          <div className={styles.played} />
        </div>
        <input
          ref={input}
          type="range"
          min={0}
          max={duration || UNKNOWN_DURATION_MS}
          step={STEP_MS}
          defaultValue={0}
          onChange={event => seek(media, event.target.valueAsNumber)}
          aria-label={t('audioPlayer.playbackPosition')}
          aria-valuetext={t('audioPlayer.playbackPositionValue', {
            position: shownPosition,
            duration: shownDuration,
          })}
        />
        <div className={styles.thumbTrack}>
          <span className={styles.thumb} data-playhead={hasPlayhead || undefined}>
            <span className={styles.bubble} aria-hidden>
              {shownPosition}
            </span>
          </span>
        </div>
      </div>
    </div>
  )
}
