import {
  CirclePause,
  CirclePlay,
  Download,
  Keyboard,
  PhoneCall,
  RotateCcw,
  RotateCw,
  Volume2,
  VolumeX,
} from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { IconButton, IconButtonVariant } from '../../button/icon-button'
import type { IconComponent } from '../../icons/icon-component'
import styles from './control-row.module.css'
import { seek, skipPlayback, toggleMediaMute, togglePlayback, useMediaElementValue } from './media'
import { PlaybackSpeedMenu } from './speed-menu'

const SKIP_MS = 10_000

interface ControlRowProps {
  media: HTMLMediaElement
  answerTimestamp: number | undefined
  onDownload: (() => void) | undefined
  hasShortcutsButton: boolean
  /** Shown between the playback buttons and the buttons at the end of the row. */
  children: ReactNode
}

export function AudioPlayerControls({
  media,
  answerTimestamp,
  onDownload,
  hasShortcutsButton,
  children,
}: ControlRowProps) {
  const { t } = useTranslation()
  const isMuted = useMediaElementValue(media, ({ muted }) => muted)
  return (
    <div className={styles.row}>
      <div className={styles.buttons}>
        <Control
          icon={isMuted ? VolumeX : Volume2}
          name={t(isMuted ? 'audioPlayer.unmute' : 'audioPlayer.mute')}
          onClick={() => toggleMediaMute(media)}
        />
        <Control
          icon={RotateCcw}
          name={t('audioPlayer.rewind10s')}
          onClick={() => skipPlayback(media, -SKIP_MS)}
        />
        <PlayButton media={media} className={styles.play} />
        <Control
          icon={RotateCw}
          name={t('audioPlayer.fastForward10s')}
          onClick={() => skipPlayback(media, SKIP_MS)}
        />
        {answerTimestamp ? (
          <Control
            icon={PhoneCall}
            name={t('audioPlayer.jumpToAnswer')}
            onClick={() => seek(media, answerTimestamp)}
          />
        ) : null}
        <PlaybackSpeedMenu media={media} />
      </div>
      {children}
      {(onDownload || hasShortcutsButton) && (
        <div className={styles.end}>
          {onDownload && (
            <Control icon={Download} name={t('audioPlayer.downloadAudio')} onClick={onDownload} />
          )}
          {hasShortcutsButton && <KeyboardShortcutsButton media={media} />}
        </div>
      )}
    </div>
  )
}

export function PlayButton({
  media,
  className,
}: {
  media: HTMLMediaElement
  className?: string | undefined
}) {
  const { t } = useTranslation()
  const isPlaying = useMediaElementValue(media, ({ paused }) => !paused)
  return (
    <IconButton
      className={className}
      variant={IconButtonVariant.Default_100}
      actionIcon={isPlaying ? CirclePause : CirclePlay}
      iconProps={{ strokeWidth: 1.5 }}
      tooltipText={t(isPlaying ? 'audioPlayer.pause' : 'audioPlayer.play')}
      onClick={() => togglePlayback(media)}
    />
  )
}

/** Opens the settings page with the keyboard shortcuts. */
export function KeyboardShortcutsButton({
  media,
  isSmall,
}: {
  media: HTMLMediaElement | null
  isSmall?: boolean
}) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  return (
    <Control
      icon={Keyboard}
      isSmall={isSmall}
      name={t('audioPlayer.seeKeyboardShortcuts')}
      onClick={() => {
        media?.pause()
        navigate(`${AppRoute.SETTINGS}/shortcuts`)
      }}
    />
  )
}

interface ControlProps {
  icon: IconComponent
  name: string
  isSmall?: boolean | undefined
  onClick: () => void
}

function Control({ icon, name, isSmall, onClick }: ControlProps) {
  return (
    <IconButton
      variant={IconButtonVariant.Default_100}
      size={isSmall ? 'xs' : 'md'}
      actionIcon={icon}
      tooltipText={name}
      onClick={onClick}
    />
  )
}
