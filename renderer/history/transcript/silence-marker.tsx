import { useTranslation } from 'react-i18next'
import { formatMillisecondsClock } from '@/core/formats/durations'
import { type Playback, usePlaybackSlice } from './playback'
import styles from './silence-marker.module.css'
import type { Silence } from './turns'

export function SilenceMarker({ silence, playback }: { silence: Silence; playback: Playback }) {
  const { t } = useTranslation()
  const isActive = usePlaybackSlice(
    playback,
    ({ position, isPlaying }) => isPlaying && silence.from < position && position < silence.to,
  )
  return (
    <li className={styles.silence} data-active={isActive || undefined}>
      {t('callAnalytics.transcript.silence', {
        duration: formatMillisecondsClock(silence.to - silence.from),
      })}
    </li>
  )
}
