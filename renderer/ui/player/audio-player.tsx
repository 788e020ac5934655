// Plays a recording, such as a voicemail or a call.
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { downloadFromUrl } from '@/core/page/save-file'
import { fileIdentity } from '@/core/page/signed-url'
import { ErrorState } from '../placeholder/error-state'
import { LoadingState } from '../placeholder/loading-state'
import styles from './audio-player.module.css'
import { useAudioLoader } from './controls/audio-loader'
import { AudioPlayerControls, KeyboardShortcutsButton } from './controls/control-row'
import { getPlaybackPositionMs, play, seek } from './controls/media'
import { usePlayerShortcuts } from './controls/player-keys'
import { SeekSlider } from './controls/seek-slider'

const DOWNLOAD_NAME = 'voicemail'

export interface AudioPlayerHandle {
  /** Starts the playback at this position in milliseconds, or at the current one. */
  play: (from?: number) => void
  pause: () => void
}

/** All timestamps and positions are in milliseconds from the start of the recording. */
interface AudioPlayerProps {
  ref?: Ref<AudioPlayerHandle>
  /** Address of the recording. Its query is a signature and may change at any time; the rest identifies the file. */
  audioUri: string | null | undefined
  /** The layout for the place on the page. By default, the player is a separate panel. */
  variant?: 'stacked' | 'inline' | 'recording' | 'analytics'
  playerTitle?: string
  transcriptionText?: string | null | undefined
  /** When the call was answered. A button jumps to this position. */
  answerTimestamp?: number | undefined
  /** The player jumps to this position whenever the value changes. */
  requestedTimestamp?: number | undefined
  /** Pauses the playback and ignores the keyboard shortcuts. */
  disabled?: boolean
  showInfoButton?: boolean
  showInlineInfoButton?: boolean
  showJumpToAnswerButton?: boolean
  showDownloadButton?: boolean
  onValueChanged?: (position: number) => void
  onPlayStateChange?: (isPlaying: boolean) => void
  /** Called once when the recording fails to load, so that the caller can fetch a new address. */
  onLoadError?: () => void
}

export function AudioPlayer({ audioUri, ...properties }: AudioPlayerProps) {
  const { t } = useTranslation()
  if (audioUri) return <Player {...properties} key={fileIdentity(audioUri)} latestUrl={audioUri} />
  return (
    <div className={styles.player} data-layout={properties.variant}>
      <p className={styles.empty}>{t('audioPlayer.noAudio')}</p>
    </div>
  )
}

function Player({
  ref,
  latestUrl,
  variant,
  playerTitle,
  transcriptionText,
  answerTimestamp,
  requestedTimestamp,
  disabled = false,
  showInfoButton = true,
  showInlineInfoButton = false,
  showJumpToAnswerButton = true,
  showDownloadButton = false,
  onValueChanged,
  onPlayStateChange,
  onLoadError,
}: Omit<AudioPlayerProps, 'audioUri'> & { latestUrl: string }) {
  const { t } = useTranslation()
  const panel = useRef<HTMLDivElement>(null)
  const [media, setMedia] = useState<HTMLAudioElement | null>(null)
  const { phase, handlers, retry } = useAudioLoader(media, { latestUrl, onLoadError, panel })

  useImperativeHandle(ref, () => ({
    play: from => {
      if (media && from !== undefined) seek(media, from)
      if (media) play(media)
    },
    pause: () => media?.pause(),
  }))
  useEffect(() => {
    if (media && requestedTimestamp !== undefined) seek(media, requestedTimestamp)
  }, [media, requestedTimestamp])
  useEffect(() => {
    if (disabled) media?.pause()
  }, [media, disabled])
  usePlayerShortcuts(panel, phase === 'ready' && !disabled ? media : null)

  const reportPosition = () => media && onValueChanged?.(getPlaybackPositionMs(media))
  const slider = media && <SeekSlider media={media} hasPlayhead={variant === 'analytics'} />
  return (
    <div ref={panel} tabIndex={-1} className={styles.player} data-layout={variant}>
      <audio
        {...handlers}
        ref={setMedia}
        preload="metadata"
        onPlay={() => {
          handlers.onPlay()
          onPlayStateChange?.(true)
        }}
        onPause={() => {
          handlers.onPause()
          onPlayStateChange?.(false)
          // A recording returns to its start after playing to the end. A paused one that the user moves there doesn't.
          if (media?.ended) seek(media, 0)
        }}
        onSeeking={reportPosition}
        onTimeUpdate={reportPosition}
      />
      {phase !== 'failed' && (playerTitle || showInfoButton) && (
        <div className={styles.header}>
          {playerTitle && <h2>{playerTitle}</h2>}
          {showInfoButton && <KeyboardShortcutsButton isSmall media={media} />}
        </div>
      )}
      {phase === 'failed' && <ErrorState title={t('audioPlayer.mediaError')} onRetry={retry} />}
      {phase === 'loading' && <LoadingState title="" ariaLabel={t('loadingSpinner.label')} size="md" />}
      {phase === 'ready' && media && (
        <>
          <AudioPlayerControls
            media={media}
            answerTimestamp={showJumpToAnswerButton ? answerTimestamp : undefined}
            onDownload={showDownloadButton ? () => void downloadFromUrl(latestUrl, DOWNLOAD_NAME) : undefined}
            hasShortcutsButton={showInlineInfoButton}
          >
            {variant === 'inline' && slider}
          </AudioPlayerControls>
          {variant !== 'inline' && slider}
        </>
      )}
      {/* The transcription is also shown if the recording can't be played. */}
      {phase !== 'loading' && transcriptionText && (
        <div className={styles.transcription}>
          <h2>{t('voicemail.transcriptionTitleText')}</h2>
          <p>{transcriptionText}</p>
        </div>
      )}
    </div>
  )
}
