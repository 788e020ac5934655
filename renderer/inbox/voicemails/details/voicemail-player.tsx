import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useSearchParams } from 'react-router'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { VoicemailAnalyticsEvent } from '@/core/analytics/voicemail-events'
import { useCurrentDateAndZone } from '@/core/page/today'
import type { VoicemailRecord } from '@/core/service/voicemails'
import { dateFormatter } from '@/core/texts/date-label'
import { formatDateTimeParts } from '@/ui/list/date-time-cell'
import { AudioPlayer } from '@/ui/player/audio-player'
import styles from './voicemail-player.module.css'

const track = (event: VoicemailAnalyticsEvent) => telemetry.track(AnalyticsNamespace.VOICEMAIL, event)

interface VoicemailPlayerProps {
  voicemail: VoicemailRecord
  /** The position is in milliseconds. */
  onPositionChange: (position: number) => void
  /** Called if the recording can't be loaded, for example because its URL has expired. */
  onLoadError: () => void
}

/** Plays a voicemail. The query parameter `t` sets the start position in milliseconds, as in `?t=90500`. */
export function VoicemailPlayer({ voicemail, onPositionChange, onLoadError }: VoicemailPlayerProps) {
  const { t } = useTranslation()
  const [parameters] = useSearchParams()
  const hasPlayed = useRef(false)
  // The label "Today" changes at midnight.
  useCurrentDateAndZone()
  return (
    <div className={styles.recording}>
      <p className={styles.moment}>
        <span>{dateFormatter(voicemail.created_at)}</span>
        <span>{formatDateTimeParts(voicemail.created_at).time}</span>
      </p>
      <AudioPlayer
        variant="stacked"
        playerTitle={t('voicemail.detailView.audioPlayerTitle')}
        audioUri={voicemail.file_url}
        transcriptionText={voicemail.transcription}
        requestedTimestamp={Number(parameters.get('t')) || undefined}
        onValueChanged={onPositionChange}
        onPlayStateChange={isPlaying => {
          if (!isPlaying || hasPlayed.current) return
          hasPlayed.current = true
          track(VoicemailAnalyticsEvent.VoicemailPlayed)
        }}
        onLoadError={() => {
          track(VoicemailAnalyticsEvent.VoicemailLoadError)
          onLoadError()
        }}
      />
    </div>
  )
}
