/*
 * Shows 1.0x in the shared badge, which draws it as strokes.
 */
import { PlaybackSpeedBadge } from './speed-badge'
import type { SvgImageProps } from './svg-image'

export default function IconPlaybackSpeed100(properties: SvgImageProps) {
  return <PlaybackSpeedBadge label="1.0x" {...properties} />
}
