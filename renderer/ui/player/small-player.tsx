// A player that needs only one line, for example in a row of a list.
import { type ReactNode, useRef, useState } from 'react'
import { fileIdentity } from '@/core/page/signed-url'
import { useAudioLoader } from './controls/audio-loader'
import { PlayButton } from './controls/control-row'
import { SeekSlider } from './controls/seek-slider'
import styles from './small-player.module.css'

interface SmallPlayerProps {
  /** Address of the sound. Its query is a signature and may change at any time; the rest identifies the sound. */
  audioUri: string
  /** Replaces the player if the sound can't be loaded. */
  fallback: ReactNode
  /** Called once when the sound fails to load, so that the caller can fetch a new address. */
  onLoadError?: () => void
}

/** Starts the playback when it mounts, so it must only be rendered once the user wants to hear the sound. */
export function SmallAutoplayPlayer(properties: SmallPlayerProps) {
  return <Player {...properties} key={fileIdentity(properties.audioUri)} />
}

function Player({ audioUri, fallback, onLoadError }: SmallPlayerProps) {
  const panel = useRef<HTMLDivElement>(null)
  const [media, setMedia] = useState<HTMLAudioElement | null>(null)
  const { phase, handlers } = useAudioLoader(media, {
    latestUrl: audioUri,
    autoPlay: true,
    onLoadError,
    panel,
  })
  return (
    <div ref={panel} tabIndex={-1} data-row-control className={styles.player}>
      <audio {...handlers} ref={setMedia} />
      {phase === 'failed'
        ? fallback
        : media && (
            <>
              <PlayButton media={media} />
              <SeekSlider media={media} hasPlayhead={false} />
            </>
          )}
    </div>
  )
}
