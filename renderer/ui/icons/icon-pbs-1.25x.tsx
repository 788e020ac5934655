/*
 * Shows 1.25x in the shared badge; the caller's properties set its size.
 */
import { PlaybackSpeedBadge } from './speed-badge'
import type { SvgImageProps } from './svg-image'

export default function IconPlaybackSpeed125(properties: SvgImageProps) {
  return <PlaybackSpeedBadge label="1.25x" {...properties} />
}
