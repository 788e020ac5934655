import type { ReactNode } from 'react'
import type { AudioTrack } from '@/core/service/music-on-hold'
import { SoundPreviewButton } from '../audio/sound-preview'
import { audioTrackUrlQuery } from './hold-music-queries'
import styles from './track-row.module.css'

interface TrackRowProps {
  pbxId: number
  track: AudioTrack
  /** The index in the list. It is needed where the focus moves to another row after a deletion. */
  index?: number
  /** Buttons for the track. */
  children?: ReactNode
}

/** A list item with a track and its player. */
export function AudioTrackRow({ pbxId, track, index, children }: TrackRowProps) {
  return (
    <li className={styles.row} data-index={index}>
      <span className={styles.name}>
        {track.name}
        <small>{track.mp3_file_name}</small>
      </span>
      <span className={styles.player}>
        {track.uuid && (
          <SoundPreviewButton query={audioTrackUrlQuery(pbxId, track.uuid)} soundName={track.name} />
        )}
      </span>
      {children}
    </li>
  )
}
