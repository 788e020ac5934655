/*
 * Shows 1.5x in the shared badge, in the color of the text.
 */
import { PlaybackSpeedBadge } from './speed-badge'
import type { SvgImageProps } from './svg-image'

export default function IconPlaybackSpeed150(properties: SvgImageProps) {
  return <PlaybackSpeedBadge label="1.5x" {...properties} />
}
