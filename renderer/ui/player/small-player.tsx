// Plays a sound in a row of a list, or wherever else there is room for one line.
import { type ReactNode, useRef, useState } from 'react'
import { fileIdentity } from '@/core/page/signed-address'
import { PlayButton } from './controls/control-row'
import { SeekSlider } from './controls/seek-slider'
import { useSource } from './controls/source'
import styles from './small-player.module.css'

interface SmallPlayerProps {
  /** It may be signed anew at any time: up to the query it names the sound. */
  audioUri: string
  /** Takes the place of the player when the sound can't be loaded. */
  failure: ReactNode
  /** Told once until the sound plays again: time to ask for a newer address. */
  onLoadError?: () => void
}

/** Begins at once: it comes when somebody has asked to hear the sound. */
export function SmallPlayer(properties: SmallPlayerProps) {
  return <Player {...properties} key={fileIdentity(properties.audioUri)} />
}

function Player({ audioUri, failure, onLoadError }: SmallPlayerProps) {
  const panel = useRef<HTMLDivElement>(null)
  const [media, setMedia] = useState<HTMLAudioElement | null>(null)
  const { phase, handlers } = useSource(media, {
    newestAddress: audioUri,
    startsAtOnce: true,
    onLoadError,
    panel,
  })
  return (
    <div ref={panel} tabIndex={-1} data-row-control className={styles.player}>
      <audio {...handlers} ref={setMedia} />
      {phase === 'failed'
        ? failure
        : media && (
            <>
              <PlayButton media={media} />
              <SeekSlider media={media} hasPlayhead={false} />
            </>
          )}
    </div>
  )
}
